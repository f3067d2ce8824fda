import { StyleSheet, type ViewStyle } from 'react-native';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { DragFromUIPlacer } from '#/editor/placement/DragFromUIPlacer';
import { ViewStyles } from '#/editor/presets/ExtensionUIKitIndex';
import { Coachmark } from '#/ui/panelKit/Coachmark';
import { KzView } from '#/ui/panelKit/KzView';
import { CategoryPickerContainer } from './CategoryPickerContainer';
import { GLTFPicker } from './GLTFPicker';
import type { GLTFPlacerExtension } from './GLTFPlacerExtension';
import { GLTFUpperButtons } from './GLTFUpperButtons';

/** The gauge appears once this percentage of the budget is used. */
const GAUGE_FROM = 50;

/** The objects panel: categories, the entries of one of them, the budget gauge and the delete button. */
export function GLTFPlacerUI({ extension }: { extension: GLTFPlacerExtension }) {
  if (extension.mode !== ExtensionModes.Edit) return null;
  const { catalog, categories, selectedCategory, showPicker, isDraggingObject } = extension.state;
  const placer = extension.placer instanceof DragFromUIPlacer ? extension.placer : null;
  const hasSelection = extension.api.selection.getSelection() !== null;
  const percent = extension.getProgressPercentFull();
  const canPlace = extension.isPlacingAllowed();
  return (
    <KzView style={[ViewStyles.extension, styles.panel]}>
      {!canPlace && <MaxLimitCoachmark />}
      {showPicker && canPlace ? (
        <GLTFPicker
          key={selectedCategory}
          catalog={catalog[selectedCategory] ?? []}
          selectGLTF={(entry) => extension.changePreviewGLTFTo(entry)}
          hidePicker={extension.hidePicker}
          placer={placer}
          moveOffscreen={isDraggingObject}
        />
      ) : (
        <GLTFUpperButtons
          showDeleteButton={hasSelection}
          showProgressBar={percent >= GAUGE_FROM}
          onRequestDeleteSelected={extension.onRequestDeleteSelected}
          percentFull={percent}
        />
      )}
      {canPlace && (
        <CategoryPickerContainer
          initalSelectedCategory={selectedCategory}
          categories={categories}
          thumbnails={categories.map((category) => extension.rememberedEntry(category).thumbnailUrl)}
          selectCategory={(category) => extension.selectCategory(category)}
          togglePicker={extension.togglePicker}
          hidePicker={extension.hidePicker}
          placer={placer}
          isShowingCoachmark={!showPicker && !hasSelection && percent < 1}
        />
      )}
    </KzView>
  );
}

function MaxLimitCoachmark() {
  return (
    <KzView style={styles.limit}>
      <Coachmark header="MAX LIMIT" />
    </KzView>
  );
}

const styles = StyleSheet.create({
  // A drag may start beside the buttons.
  panel: { userSelect: 'none' } as ViewStyle,
  limit: { flexDirection: 'row', marginTop: 12, marginBottom: 16 },
});
