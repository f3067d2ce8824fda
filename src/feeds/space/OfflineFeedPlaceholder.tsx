/*
 * Fills the place of a feed that failed to load with two messages, a refresh button and blank
 * blocks that echo a feed's layout. Pulling down and pressing the button both lead to `onRefresh`.
 * The content sits in a scroll view for the sake of the pull gesture, since it is given a fixed
 * height.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';
import { FeedRefreshControl } from './FeedRefreshControl';
import { EXPLORE_BUTTON_WIDTH } from './SpaceExploreButtonsPresentational';

/** A bold line over a plain one, centered on a dark panel. */
export function PanelMessage({ title, text }: { title: string; text: string }) {
  return (
    <View style={styles.message}>
      <Text bold size={18} lineHeight={22} color={Colors.White} textAlign="center">
        {title}
      </Text>
      <Text size={14} lineHeight={20} color={Colors.GreyMedium} textAlign="center">
        {text}
      </Text>
    </View>
  );
}

interface Props {
  /**
   * The height of the whole content, padding included. `space-between` spreads the groups over it:
   * badges at the top, messages in the middle, the button shape at the bottom.
   */
  height: number;
  refreshing?: boolean;
  /**
   * Without it, the button still shows but pressing it does nothing.
   */
  onRefresh?(): void;
}

/** The placeholder for a feed that could not be loaded. */
export function OfflineFeedPlaceholder({ height, refreshing, onRefresh }: Props) {
  return (
    <ScrollView
      testID="OFFLINE_FEED_PLACEHOLDER"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.panel, { height }]}
      refreshControl={<FeedRefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
    >
      <View style={styles.badges}>
        <View style={[styles.skeleton, styles.userBadge]} />
        <View style={[styles.skeleton, styles.exploresBadge]} />
      </View>
      <View style={styles.middle}>
        <PanelMessage title="Offline Mode" text="The internet appears to be offline." />
        <OutlineButton
          testID="offline_refresh_button"
          onPress={() => onRefresh?.()}
          color={Colors.White}
          fontSize={11}
          letterSpacing={2}
          lineHeight={16}
          paddingHorizontal={28}
          paddingVertical={14}
        >
          REFRESH
        </OutlineButton>
        <PanelMessage
          title="Scan locally while offline."
          text="Go online to upload to the cloud for processing."
        />
      </View>
      <View style={[styles.skeleton, styles.exploreButton]} />
    </ScrollView>
  );
}

/**
 * `paddingTop` takes precedence over `padding`, so the top gets 104 and the other sides 24.
 * `exploreButton` is listed after `skeleton` where the two are combined, so its height of 48 and
 * radius of 24 replace 60 and 16.
 */
const styles = StyleSheet.create({
  panel: { justifyContent: 'space-between', padding: 24, paddingTop: 104 },
  badges: { flexDirection: 'row', justifyContent: 'space-between' },
  skeleton: { height: 60, borderRadius: 16, backgroundColor: '#1c1c1f' },
  userBadge: { width: 180 },
  exploresBadge: { width: 72 },
  exploreButton: { alignSelf: 'flex-end', width: EXPLORE_BUTTON_WIDTH, height: 48, borderRadius: 24 },
  middle: { alignItems: 'center', gap: 32 },
  message: { gap: 8 },
});
