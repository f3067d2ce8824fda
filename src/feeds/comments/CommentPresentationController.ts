import emojiRegex from 'emoji-regex';
import { type ReactNode, useMemo } from 'react';
import { countGraphemes } from 'unicode-segmenter/grapheme';
import type { Comment } from '#/data/types';

const EMOJI = emojiRegex();
const MAX_ENLARGED_LENGTH = 3;

/** Counts user-perceived characters. Hermes has no `Intl.Segmenter`. @public */
export const getActualLength = (text: string): number => countGraphemes(text);

/** @public */
export const removeEmojis = (text: string): string => text.replace(EMOJI, '');

/** @public */
export const isAllEmojis = (text: string): boolean => removeEmojis(text) === '';

export const shouldEnlarge = (text: string): boolean =>
  isAllEmojis(text) && getActualLength(text) <= MAX_ENLARGED_LENGTH;

/** @public */
export const getTotalLikesString = (count: number): string =>
  count <= 0 ? '' : `${count} ${count === 1 ? 'like' : 'likes'}`;

interface Props {
  comment: Pick<Comment, 'text' | 'likes'>;
  children: (texts: { shouldEnlargeFont: boolean; totalLikesString: string }) => ReactNode;
}

/** Derives how a comment's text and its likes are shown. */
export function CommentPresentationController({ comment: { text, likes }, children }: Props): ReactNode {
  const shouldEnlargeFont = useMemo(() => shouldEnlarge(text), [text]);
  return children({ shouldEnlargeFont, totalLikesString: getTotalLikesString(likes.totalCount) });
}
