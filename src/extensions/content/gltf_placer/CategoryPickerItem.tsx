import { StyleSheet } from 'react-native';
import { ImageButtonPresets } from '#/editor/presets/ExtensionUIKitIndex';
import { ImageButton, type ImageButtonProps } from '#/ui/panelKit/ImageButton';
import { KzView } from '#/ui/panelKit/KzView';

export const CELL_WIDTH = 70;

interface CategoryPickerItemProps extends ImageButtonProps {
  category: string;
  thumbnail: string;
  isSelected: boolean;
}

/** One cell of the category strip. */
export function CategoryPickerItem({ category, thumbnail, isSelected, ...press }: CategoryPickerItemProps) {
  return (
    <KzView style={styles.cell}>
      {isSelected && <KzView pointerEvents="none" style={styles.outline} />}
      <ImageButton
        testID={`gltf_category_${category}`}
        preset={ImageButtonPresets.category}
        selected={isSelected}
        source={{ uri: thumbnail, cache: 'force-cache' }}
        altText={category}
        {...press}
      />
    </KzView>
  );
}

const styles = StyleSheet.create({
  cell: { width: CELL_WIDTH, height: 40, alignItems: 'center', justifyContent: 'center' },
  outline: {
    position: 'absolute',
    width: 66,
    height: 50,
    borderWidth: 1.5,
    borderRadius: 19,
    borderColor: 'black',
  },
});
