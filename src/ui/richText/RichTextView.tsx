import { Fragment, useMemo } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import type { Mention } from '#/data/types';
import { Colors } from '../appKit/Colors';
import { Text, type TextProps } from '../appKit/Text';
import { RichTextParser, type RichTextToken } from './RichTextParser';

export interface RichTextViewProps extends Pick<TextProps, 'size' | 'lineHeight' | 'color' | 'compact'> {
  style?: StyleProp<TextStyle>;
  selectable?: boolean;
  /** Limits the height to 200 and scrolls the overflow. */
  scrollable?: boolean;
  parseLinks?: boolean;
  mentionColor?: string;
  /** Users that the text may mention. */
  mentions?: readonly { user: Pick<Mention['user'], 'id' | 'username'> }[] | null;
  goToUserProfile?: (userID: string) => void;
  goToHashTagSpaceFeed?: (tag: string) => void;
  enableHashTags?: boolean;
  /** The text. */
  children?: string | null;
}

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufefc]/;
/** Unicode isolates: without them, right-to-left text moves the "@" or "#" to the other end of its word. */
const [ISOLATE, END_ISOLATE] = ['\u2066', '\u2069'];

const NO_MENTIONS: NonNullable<RichTextViewProps['mentions']> = [];

/** Renders text with tappable mentions and hashtags. */
export function RichTextView({
  size,
  lineHeight,
  color,
  compact,
  style,
  selectable = true,
  scrollable = false,
  parseLinks = false,
  mentionColor = Colors.Purple,
  mentions,
  goToUserProfile,
  goToHashTagSpaceFeed,
  enableHashTags = false,
  children,
}: RichTextViewProps) {
  const text = children ?? '';
  const tokens = useMemo(() => new RichTextParser(parseLinks).parseText(text), [text, parseLinks]);
  const usersByName = useMemo(() => {
    const byName = new Map<string, Pick<Mention['user'], 'id' | 'username'>>();
    for (const { user } of mentions ?? NO_MENTIONS) {
      const name = user.username?.toLowerCase();
      if (name && !byName.has(name)) byName.set(name, user);
    }
    return byName;
  }, [mentions]);

  const getTokenProps = ({ type, text: typed }: RichTextToken): TextProps => {
    const name = typed.slice(1);
    if (type === 'mention') {
      const user = usersByName.get(name.toLowerCase());
      if (!user) return { bold: true, color, children: typed };
      return {
        bold: true,
        color: mentionColor,
        onPress: () => goToUserProfile?.(user.id),
        children: `@${user.username}`,
      };
    }
    if (type === 'hashtag' && enableHashTags) {
      return {
        bold: true,
        color: mentionColor,
        onPress: () => goToHashTagSpaceFeed?.(name),
        children: typed,
      };
    }
    return { color, children: typed };
  };
  const isRightToLeft = RIGHT_TO_LEFT.test(text);
  const content = (
    <Text compact={compact} selectable={selectable} style={style}>
      {tokens.map((token, index) => {
        const isIsolated = isRightToLeft && token.type !== 'text';
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: tokens are identified by position
          <Fragment key={`${token.type}.${index}`}>
            {isIsolated && ISOLATE}
            <Text
              compact={compact}
              size={size}
              lineHeight={lineHeight}
              style={style}
              selectable={selectable}
              {...getTokenProps(token)}
            />
            {isIsolated && END_ISOLATE}
          </Fragment>
        );
      })}
    </Text>
  );
  if (!scrollable) return content;
  return (
    <ScrollView nestedScrollEnabled style={styles.area} contentContainerStyle={styles.content}>
      {content}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  area: { maxHeight: 200 },
  content: { flexGrow: 1, flexWrap: 'wrap' },
});
