import { memo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { AnimatedController } from '#/core/device/AnimatedController';
import { Colors } from '#/ui/appKit/Colors';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';
import { Touchable } from '#/ui/appKit/Touchable';
import { FEED_KINDS, FEEDS, type FeedKind } from '../state/feeds';
import { FeedHeader, FeedTitle, INDICATOR_HEIGHT, INDICATOR_WIDTH } from './FeedHeader';

const BUTTON_WIDTH = 84;
const BUTTON_MARGIN = 12;
const PITCH = BUTTON_WIDTH + 2 * BUTTON_MARGIN;
const INDICATOR_OFFSETS = FEED_KINDS.map((_, index) => PITCH * index + (BUTTON_WIDTH - INDICATOR_WIDTH) / 2);
const SLIDE = { duration: 200, useNativeDriver: NATIVE_DRIVER };

interface ButtonProps {
  text: string;
  onPress(): void;
  selected: boolean;
  disabled: boolean;
  /** The dot for newer content. */
  showLeftIndicator: boolean;
  leftIndicatorOffset: number;
}

function FeedSelectButton({
  text,
  onPress,
  selected,
  disabled,
  showLeftIndicator,
  leftIndicatorOffset,
}: ButtonProps) {
  const enabledColor = selected ? Colors.White : Colors.GreyMedium;
  return (
    <Touchable
      testID={`${text}_feed_button`}
      label={showLeftIndicator ? `${text}, new spaces` : text}
      state={{ selected }}
      hitSlop={5}
      onPress={onPress}
      disabled={disabled}
      style={styles.button}
    >
      <View>
        {showLeftIndicator && (
          <View
            testID={`${text}_feed_dot`}
            style={[styles.newerVersionIndicator, { left: leftIndicatorOffset }]}
          />
        )}
        <FeedTitle color={disabled ? Colors.GreyDark : enabledColor}>{text}</FeedTitle>
      </View>
    </Touchable>
  );
}

function SelectedFeedIndicator({
  selectedFeedIndex,
  disabled,
}: {
  selectedFeedIndex: number;
  disabled: boolean;
}) {
  const backgroundColor = disabled ? Colors.Pink30 : Colors.Pink;
  return (
    <View style={styles.track}>
      <AnimatedController index={selectedFeedIndex} values={INDICATOR_OFFSETS} config={SLIDE}>
        {({ animatedValue }) => (
          <Animated.View
            style={[styles.indicator, { backgroundColor, transform: [{ translateX: animatedValue }] }]}
          />
        )}
      </AnimatedController>
    </View>
  );
}

interface Props {
  selectedFeedIndex: number;
  setSelectedFeed(feed: FeedKind): void;
  isRefetching: boolean;
  followingFeedHasNewerVersion: boolean;
  popularFeedHasNewerVersion: boolean;
  newestFeedHasNewerVersion: boolean;
  disableNavigation: boolean;
  enableHideFeedMap: boolean;
}

/** The selector at the top of the main feed. */
export const FeedSelectButtons = memo(function FeedSelectButtons(props: Props) {
  const { selectedFeedIndex, disableNavigation, enableHideFeedMap } = props;
  const hasNewerVersion = {
    FOLLOWING: props.followingFeedHasNewerVersion,
    POPULAR: props.popularFeedHasNewerVersion,
    NEWEST: props.newestFeedHasNewerVersion,
  };
  return (
    <FeedHeader hideGradient={enableHideFeedMap} fadeOut={enableHideFeedMap && props.isRefetching}>
      <View style={styles.row}>
        {FEED_KINDS.map((kind, index) => (
          <FeedSelectButton
            key={kind}
            text={kind.toLowerCase()}
            onPress={() => props.setSelectedFeed(kind)}
            selected={index === selectedFeedIndex}
            disabled={disableNavigation}
            showLeftIndicator={hasNewerVersion[kind]}
            leftIndicatorOffset={kind === FEEDS.FOLLOWING ? -2 : 0}
          />
        ))}
      </View>
      <SelectedFeedIndicator selectedFeedIndex={selectedFeedIndex} disabled={disableNavigation} />
    </FeedHeader>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', pointerEvents: 'box-none' },
  button: {
    width: BUTTON_WIDTH,
    height: 34,
    marginHorizontal: BUTTON_MARGIN,
    alignItems: 'center',
    justifyContent: 'center',
  },
  newerVersionIndicator: {
    position: 'absolute',
    top: 6,
    width: 4,
    height: 4,
    marginLeft: -8,
    borderRadius: 2,
    backgroundColor: Colors.Pink,
  },
  track: { width: PITCH * FEED_KINDS.length - 2 * BUTTON_MARGIN, pointerEvents: 'none' },
  indicator: { width: INDICATOR_WIDTH, height: INDICATOR_HEIGHT, borderRadius: INDICATOR_HEIGHT / 2 },
});
