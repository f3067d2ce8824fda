import { memo } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { useWindowSize } from '../appKit/useWindowSize';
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
  const { width, height } = useWindowSize();
  const imageSize = height / 4;
  // Centre of one of four equal-width tabs.
  const left = (width / 8) * (2 * tabIconIndex + 1) - HALF_ICON;
  return (
    <View style={styles.area}>
      <Image source={imageSource} resizeMode="contain" style={{ width: imageSize, height: imageSize }} />
      <KzText subheader bold style={styles.mainText}>
        {mainText}
      </KzText>
      <KzText caption style={styles.subText}>
        {subText}
      </KzText>
      {arrowImageSource && (
        <View style={[styles.arrowRow, { width }]}>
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

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  mainText: { textAlign: 'center', marginTop: 16 },
  subText: { textAlign: 'center', marginTop: 8, marginBottom: 16, marginHorizontal: 32 },
  arrowRow: { flexDirection: 'row' },
});
