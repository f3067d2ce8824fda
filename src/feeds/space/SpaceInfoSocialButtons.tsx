import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import type { SpaceInfoViewProps } from './SpaceInfoViewProps';

const ICON_SIZE = 30;

/** Bounces when it turns on. */
function Heart({ liked }: { liked: boolean }) {
  const [scale] = useState(() => new Animated.Value(1));
  const wasLiked = useRef(liked);
  useEffect(() => {
    if (liked && !wasLiked.current) {
      scale.setValue(0.5);
      Animated.spring(scale, {
        toValue: 1,
        friction: 4,
        tension: 200,
        useNativeDriver: NATIVE_DRIVER,
      }).start();
    }
    wasLiked.current = liked;
  }, [liked, scale]);
  return (
    <Animated.View style={{ transform: [{ scale }] }}>
      <Icon
        shadow
        name={liked ? 'like-true' : 'like-false'}
        size={ICON_SIZE}
        color={liked ? Colors.Pink : Colors.White}
      />
    </Animated.View>
  );
}

const icon = (name: IconName) => <Icon shadow name={name} size={ICON_SIZE} color={Colors.White} />;

/** The like, comment, share and remix buttons with their counts. */
export function SpaceInfoSocialButtons(props: SpaceInfoViewProps & { style?: StyleProp<ViewStyle> }) {
  const { space, testID, index, liked, shareLoading, socialButtonsVertical: vertical } = props;
  const buttons = [
    {
      name: 'like',
      label: liked ? 'Unlike' : 'Like',
      face: <Heart liked={liked} />,
      onPress: props.toggleLike,
      count: props.likeCount,
      isHighlighted: liked,
    },
    {
      name: 'comment',
      label: 'Comments',
      face: icon('comment'),
      onPress: props.comment,
      count: space.comments?.totalCount,
    },
    {
      name: 'share',
      label: 'Share',
      face: shareLoading ? (
        <ActivityIndicator aria-label="Loading" size="small" color={Colors.White} style={styles.spinner} />
      ) : (
        icon('share')
      ),
      onPress: props.share,
      disabled: shareLoading,
      hidden: props.shareDisabled,
    },
    {
      name: 'remix',
      label: 'Remixes',
      face: icon('layer'),
      onPress: props.goToRemixCollection,
      count: space.remixes?.totalCount,
      hidden: !props.enableRemix || !vertical,
    },
  ];
  return (
    <View style={[vertical ? styles.column : styles.row, props.style]}>
      {buttons
        .filter(({ hidden }) => !hidden)
        .map(({ name, label, face, onPress, count, isHighlighted, disabled }) => (
          <Touchable
            key={name}
            testID={`${testID}_${name}_button_${index}`}
            label={count ? `${label}, ${count}` : label}
            onPress={onPress}
            disabled={disabled}
            style={vertical ? styles.verticalButton : styles.horizontalButton}
          >
            {face}
            {!!count && (
              <Text
                testID={`${testID}_${name}_number_${index}`}
                compact
                bold
                shadow
                lineHeight={15}
                color={isHighlighted ? Colors.Pink : Colors.White}
                style={isHighlighted && vertical && styles.highlighted}
              >
                {count}
              </Text>
            )}
          </Touchable>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 12 },
  row: { flexDirection: 'row', gap: 16 },
  verticalButton: { width: 48, height: 53, alignItems: 'center', gap: 3, paddingTop: 4 },
  horizontalButton: { flexDirection: 'row', minWidth: 44, height: 44, alignItems: 'center', gap: 6 },
  // Pink is illegible over a bright trailer.
  highlighted: {
    paddingHorizontal: 6,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: 'rgba(9, 16, 43, 0.8)',
  },
  spinner: { width: ICON_SIZE, height: ICON_SIZE },
});
