import { useContext, useEffect, useRef, useState } from 'react';
import { Animated, PanResponder, Pressable, StyleSheet, View } from 'react-native';
import { GREEN_GRADIENT_COLORS, PINK_GRADIENT_COLORS } from '#/capture/gradientColors';
import { LinearGradient } from '#/platform/gradient';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';
import { useStableCallback } from '#/ui/useStableCallback';
import { type AnchorPreview, LocalizationStatus } from './localizationTypes';

const PARALLAX_FACTOR = 0.4;
/** A released drag snaps to where its velocity would carry it in this time. */
const FLING_MS = 120;
const BOTTOM_LEFT = { x: 0, y: 1 };
const TOP_RIGHT = { x: 1, y: 0 };

export const statusColors = (status: LocalizationStatus) =>
  status === LocalizationStatus.LOCALIZED ? GREEN_GRADIENT_COLORS : PINK_GRADIENT_COLORS;

interface Props {
  localizationStatus: LocalizationStatus;
  anchorPreviews: readonly AnchorPreview[];
  onSelectPreview(preview: AnchorPreview): void;
  disabled: boolean;
}

/** A row of preview photos that snaps one of them to the centre. */
export function AnchorPreviewCarousel({
  localizationStatus,
  anchorPreviews,
  onSelectPreview,
  disabled,
}: Props) {
  const { width: windowWidth } = useContext(DimensionsContext);
  const itemWidth = windowWidth / 2;
  /** The index at the centre; fractional while scrolling. */
  const [position] = useState(() => new Animated.Value(0));
  const selected = useRef(0);

  const snapTo = useStableCallback((target: number) => {
    selected.current = Math.max(0, Math.min(anchorPreviews.length - 1, Math.round(target)));
    Animated.timing(position, {
      toValue: selected.current,
      duration: 200,
      useNativeDriver: NATIVE_DRIVER,
    }).start();
    const preview = anchorPreviews[selected.current];
    if (preview) onSelectPreview(preview);
  });
  useEffect(() => {
    if (anchorPreviews.length) snapTo(0);
  }, [anchorPreviews, snapTo]);

  const draggedBy = useStableCallback((dx: number) => selected.current - dx / itemWidth);
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_, { dx }) => Math.abs(dx) > 4,
      onPanResponderMove: (_, { dx }) => position.setValue(draggedBy(dx)),
      onPanResponderRelease: (_, { dx, vx }) => snapTo(draggedBy(dx + vx * FLING_MS)),
      onPanResponderTerminate: () => snapTo(selected.current),
    }),
  );

  /** An offset in points for each item that `index` lies away from the centre. */
  const offsetOf = (index: number, perItem: number) => ({
    transform: [
      { translateX: position.interpolate({ inputRange: [index - 1, index], outputRange: [perItem, 0] }) },
    ],
  });

  return (
    <View style={[styles.carousel, { height: windowWidth - 60 }]} {...(!disabled && panHandlers)}>
      {anchorPreviews.map(({ anchorID, url }, index) => (
        <Animated.View key={anchorID} style={[styles.item, offsetOf(index, itemWidth)]}>
          <Pressable
            role="button"
            aria-label={`Starting point ${index + 1}`}
            disabled={disabled}
            onPress={() => snapTo(index)}
            style={styles.fill}
          >
            <LinearGradient
              colors={statusColors(localizationStatus)}
              start={BOTTOM_LEFT}
              end={TOP_RIGHT}
              style={styles.frame}
            >
              <View style={styles.mask}>
                <Animated.Image
                  source={{ uri: url ?? undefined }}
                  style={[styles.photo, offsetOf(index, -PARALLAX_FACTOR * itemWidth)]}
                />
              </View>
            </LinearGradient>
          </Pressable>
        </Animated.View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  carousel: { flexShrink: 0, userSelect: 'none' },
  item: { position: 'absolute', top: 0, bottom: 0, left: '25%', width: '50%', padding: 6 },
  fill: { flex: 1 },
  frame: { flex: 1, padding: 4, borderRadius: 20 },
  mask: { flex: 1, overflow: 'hidden', borderRadius: 16, pointerEvents: 'none' },
  // Wide enough to cover its frame at the largest parallax offset on screen.
  photo: { position: 'absolute', top: 0, bottom: 0, left: '-65%', width: '230%' },
});
