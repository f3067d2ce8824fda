import { StyleSheet } from 'react-native';
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { KzView } from '#/ui/panelKit/KzView';
import { TextButton } from '#/ui/panelKit/TextButton';
import { DISABLED_OPACITY } from '../iconPreset';
import { LoadingPanel } from '../LoadingPanel';
import { PanelShade } from '../PanelShade';
import { CropConstants } from './CropConstants';
import type { MeshCropExtension } from './MeshCropExtension';
import { RoundButton } from './RoundButton';
import { SaveAsPanel } from './SaveAsPanel';

export function MeshCropUI({ extension }: { extension: MeshCropExtension }) {
  const { isLoaded, initial, undoLength, saveAsPanelActive, hasStartedReprocessing } = extension.state;
  const { editCopyMode, enableCropCapturesToAssets } = extension.api.composerFlags;
  const toggleSaveAsPanel = () => extension.toggleSaveAsPanel();
  if (!isLoaded) return <LoadingPanel />;
  return (
    <KzView style={[ViewStyles.extension, styles.panel]}>
      <PanelShade height={160} />
      {saveAsPanelActive ? (
        <SaveAsPanel
          startDisabled={hasStartedReprocessing}
          toggleSaveAsPanel={toggleSaveAsPanel}
          startProcessing={(options) => extension.startProcessing(options)}
        />
      ) : (
        <KzView style={styles.row}>
          <TextButton
            style={[styles.button, initial && styles.disabled]}
            disabled={initial}
            onPress={() => extension.reset()}
          >
            RESET
          </TextButton>
          <RoundButton
            label="Undo"
            icon={CropConstants.UNDO_ICON_SRC}
            disabled={undoLength < 2}
            onPress={() => extension.undo()}
          />
          {editCopyMode || enableCropCapturesToAssets ? (
            <TextButton style={styles.button} onPress={toggleSaveAsPanel}>
              SAVE AS
            </TextButton>
          ) : (
            // Keeps Undo in the middle.
            <KzView style={styles.button} />
          )}
        </KzView>
      )}
    </KzView>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', paddingBottom: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 36 },
  button: { width: 76, height: 44, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: DISABLED_OPACITY },
});
