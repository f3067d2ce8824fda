import { memo } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { WindowSize } from '../appKit/WindowSize';
import { KzText } from './KzText';

export interface EmptyStateImageProps {
  imageSource: ImageSourcePropType;
  mainText?: string;
  subText?: string;
  /** An arrow pointing at the tab where the user can add content. */
  arrowImageSource?: ImageSourcePropType;
  arrowSize?: number;
  tabIconIndex?: number;
}

/** Half the width of a tab icon. */
const HALF_ICON = 12;

/** Placeholder for an empty list. */
export const EmptyStateImage = memo(function EmptyStateImage({
  imageSource,
  mainText,
  subText,
  arrowImageSource,
  arrowSize,
  tabIconIndex = 0,
}: EmptyStateImageProps) {
  // Centre of one of four equal-width tabs.
  const left = (WindowSize.window.width / 8) * (2 * tabIconIndex + 1) - HALF_ICON;
  return (
    <View style={styles.area}>
      <Image source={imageSource} resizeMode="contain" style={styles.image} />
      <KzText subheader bold style={styles.mainText}>
        {mainText}
      </KzText>
      <KzText caption style={styles.subText}>
        {subText}
      </KzText>
      {arrowImageSource && (
        <View style={styles.arrowRow}>
          <Image
            source={arrowImageSource}
            resizeMode="contain"
            style={{ width: arrowSize, height: arrowSize, marginLeft: left }}
          />
        </View>
      )}
    </View>
  );
});

const IMAGE_SIZE = WindowSize.window.height / 4;

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  image: { width: IMAGE_SIZE, height: IMAGE_SIZE },
  mainText: { textAlign: 'center', marginTop: 16 },
  subText: { textAlign: 'center', marginTop: 8, marginBottom: 16, marginHorizontal: 32 },
  arrowRow: { width: WindowSize.window.width, flexDirection: 'row' },
});
