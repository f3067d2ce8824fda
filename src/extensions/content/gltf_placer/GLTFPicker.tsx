import { StyleSheet } from 'react-native';
import { DragEndTypes } from '#/editor/placement/DragFromUIController';
import type { DragFromUIPlacer } from '#/editor/placement/DragFromUIPlacer';
import { ImageButtonPresets } from '#/editor/presets/ExtensionUIKitIndex';
import { useWindowSize } from '#/ui/appKit/useWindowSize';
import { Grid } from '#/ui/panelKit/Grid';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import type { GLTFCatalogItem } from './GLTFCatalogs';

/** The height of the controls below the grid. */
const BELOW_GRID = 136;

interface GLTFPickerProps {
  catalog: readonly GLTFCatalogItem[];
  selectGLTF: (entry: GLTFCatalogItem) => void;
  hidePicker: () => void;
  /** Makes the thumbnails drag sources. Null in AR. */
  placer: DragFromUIPlacer | null;
  /** Hides the grid but keeps it mounted: the thumbnail that is being dragged holds the touch. */
  moveOffscreen: boolean;
}

/** The entries of one category. */
export function GLTFPicker({ catalog, selectGLTF, hidePicker, placer, moveOffscreen }: GLTFPickerProps) {
  const { height } = useWindowSize();
  const pressProps = (entry: GLTFCatalogItem) => {
    const choose = () => {
      selectGLTF(entry);
      hidePicker();
    };
    if (!placer) return { onPress: choose };
    const props = placer
      .getOrCreate(`GLTFPicker${entry.title}`, {
        onDragBegin: () => selectGLTF(entry),
        onDragEnd: (type) => type === DragEndTypes.Ignored && choose(),
      })
      .getOnPressProps();
    // A release over a hidden thumbnail drops the model there, since the user sees only the scene.
    return moveOffscreen ? { ...props, onPress: null } : props;
  };
  return (
    <Grid
      scrollEnabled
      data={catalog}
      keyExtractor={(entry) => entry.gltfUrl}
      style={[{ maxHeight: height - BELOW_GRID }, moveOffscreen && styles.offscreen]}
      renderItem={({ item }) => (
        <ImageButton
          testID={`gltf_${item.title}`}
          preset={ImageButtonPresets.realBlack}
          source={{ uri: item.thumbnailUrl, cache: 'force-cache' }}
          altText={item.title}
          {...pressProps(item)}
        />
      )}
    />
  );
}

const styles = StyleSheet.create({
  offscreen: { transform: [{ translateY: 1000 }] },
});
