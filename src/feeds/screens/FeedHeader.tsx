import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { SafeAreaView } from '#/ui/appKit/SafeAreaView';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { overlayText } from '../space/SpaceInfoDetails';

const GRADIENT = [Colors.BlackTrue, 'rgba(0,0,0,0)'] as const;
const TOP_INSET = { top: 'always' } as const;

export const INDICATOR_WIDTH = 56;
export const INDICATOR_HEIGHT = 3;

interface Props {
  hideGradient?: boolean;
  fadeOut?: boolean;
}

/** Holds the title or the selector at the top of a feed, and lets other touches through. */
export function FeedHeader({
  hideGradient = false,
  fadeOut = false,
  children,
}: Props & { children: ReactNode }) {
  return (
    <AnimatedContainer
      property="opacity"
      expanded={!fadeOut}
      valueExpanded={1}
      valueCollapsed={0}
      style={styles.header}
    >
      {!hideGradient && <LinearGradient colors={GRADIENT} style={styles.gradient} />}
      <SafeAreaView forceInset={TOP_INSET} style={[styles.content, hideGradient && styles.overTrailer]}>
        {children}
      </SafeAreaView>
    </AnimatedContainer>
  );
}

/** A title in bold capitals. */
export function FeedTitle({ color = Colors.White, children }: { color?: string; children: string }) {
  return (
    <Text
      compact
      bold
      uppercase
      lineHeight={16}
      letterSpacing={1}
      numberOfLines={1}
      color={color}
      style={overlayText.shadow}
    >
      {children}
    </Text>
  );
}

/** The header of a single-list feed. */
export function SingleFeedHeader({ text, onPress, ...header }: Props & { text: string; onPress(): void }) {
  return (
    <FeedHeader {...header}>
      {!!text && (
        <Touchable testID="single_feed_header" hitSlop={5} onPress={() => onPress()} style={styles.title}>
          <FeedTitle>{text}</FeedTitle>
          <View style={styles.underline} />
        </Touchable>
      )}
    </FeedHeader>
  );
}

const styles = StyleSheet.create({
  header: { top: 0, width: '100%', backgroundColor: 'transparent', pointerEvents: 'box-none' },
  gradient: { position: 'absolute', top: 0, left: 0, right: 0, height: 96, pointerEvents: 'none' },
  content: { alignItems: 'center', pointerEvents: 'box-none' },
  overTrailer: { paddingTop: 6 },
  title: { maxWidth: '85%', gap: 9, paddingTop: 9 },
  underline: {
    alignSelf: 'center',
    width: INDICATOR_WIDTH,
    height: INDICATOR_HEIGHT,
    borderRadius: INDICATOR_HEIGHT / 2,
    backgroundColor: Colors.Pink,
  },
});
