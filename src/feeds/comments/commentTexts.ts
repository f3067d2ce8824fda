import emojiRegex from 'emoji-regex';
import { countGraphemes } from 'unicode-segmenter/grapheme';

const EMOJI = emojiRegex();
const MAX_ENLARGED_LENGTH = 3;

/** Counts user-perceived characters. Hermes has no `Intl.Segmenter`. */
export const getActualLength = (text: string): number => countGraphemes(text);

export const removeEmojis = (text: string): string => text.replace(EMOJI, '');

export const isAllEmojis = (text: string): boolean => removeEmojis(text) === '';

export const shouldEnlarge = (text: string): boolean =>
  isAllEmojis(text) && getActualLength(text) <= MAX_ENLARGED_LENGTH;

export const getTotalLikesString = (count: number): string =>
  count <= 0 ? '' : `${count} ${count === 1 ? 'like' : 'likes'}`;

export const getHeaderText = (count: number): string => `${count} ${count === 1 ? 'Comment' : 'Comments'}`;
