import { StyleSheet } from 'react-native';
import { AtmosphericsCatalog } from '#/editor/atmospherics/AtmosphericsCatalog';
import { Colors } from '#/ui/panelKit/Colors';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { List } from '#/ui/panelKit/List';
import { TextStyles } from '#/ui/panelKit/TextStyles';
import type { FilterExtension } from './FilterExtension';

const THUMBNAIL_SIZE = 56;
const RING_WIDTH = 5;
/** From the thumbnail to the bottom of the name. */
const NAME_REACH = 26;

interface Props {
  thumbnailUrls: readonly string[];
  extension: FilterExtension;
}

/** A scrolling strip of the atmosphere presets. */
export function FilterPicker({ thumbnailUrls, extension }: Props) {
  const { selectedFilter } = extension.state;
  return (
    <List
      horizontal
      showsHorizontalScrollIndicator
      stopEventPropagation
      spacing={4}
      style={styles.list}
      data={AtmosphericsCatalog}
      initialNumToRender={AtmosphericsCatalog.length}
      extraData={selectedFilter.thumbnailUrl}
      keyExtractor={({ key }) => key}
      renderItem={({ item: preset, index }) => {
        const isSelected = preset === selectedFilter;
        return (
          <KzView style={styles.item}>
            <KzView style={[styles.ring, isSelected && styles.ringSelected]}>
              <ImageButton
                testID={preset.key}
                altText={preset.name}
                source={{ uri: thumbnailUrls[index], cache: 'force-cache' }}
                resizeMode="cover"
                preset={thumbnail}
                style={styles.button}
                selected={isSelected}
                disabled={isSelected}
                onPress={() => void extension.changeFilterTo(preset)}
              />
            </KzView>
            <KzText style={[TextStyles.caption, styles.name, !isSelected && styles.dimmedName]}>
              {preset.name}
            </KzText>
          </KzView>
        );
      }}
    />
  );
}

const thumbnail = StyleSheet.create({
  button: { width: THUMBNAIL_SIZE, height: THUMBNAIL_SIZE, borderRadius: THUMBNAIL_SIZE / 2, margin: 0 },
  image: { width: THUMBNAIL_SIZE, height: THUMBNAIL_SIZE, opacity: 0.5 },
  imageSelected: { opacity: 1 },
});

const styles = StyleSheet.create({
  list: { paddingHorizontal: 8, paddingBottom: 10 },
  item: { alignItems: 'center', gap: 4 },
  ring: {
    borderWidth: RING_WIDTH,
    borderRadius: THUMBNAIL_SIZE / 2 + RING_WIDTH,
    borderColor: 'transparent',
  },
  ringSelected: { borderColor: Colors.white },
  // Reaches below the name, so that pressing the name presses the button.
  button: { paddingBottom: NAME_REACH, marginBottom: -NAME_REACH },
  name: {
    paddingHorizontal: 6,
    borderRadius: 8,
    overflow: 'hidden',
    // The scene behind the strip can be bright and busy.
    backgroundColor: Colors.darkOverlay,
    pointerEvents: 'none',
  },
  dimmedName: { color: 'rgba(250, 250, 255, 0.85)' },
});
