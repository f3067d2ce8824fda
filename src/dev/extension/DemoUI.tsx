/*
 * Draws the demo extension's panel, which keeps no state of its own: it reads the mode and the
 * state from the extension and hands presses back to it. A switch chooses between selecting and
 * placing by tap, and the buttons below it act on the extension or on its selection API.
 */
import { StyleSheet } from 'react-native';
import { ExtensionModes } from '#/editor/contract/ExtensionModes';
import { DualLabelSwitch, TextButtonPresets, ViewStyles } from '#/editor/presets/ExtensionUIKitIndex';
import { KzView } from '#/ui/panelKit/KzView';
import { TextButton } from '#/ui/panelKit/TextButton';
import type { DemoExtension } from './DemoExtension';

export function DemoUI({ extension }: { extension: DemoExtension }) {
  // Outside edit mode the panel draws nothing, so the state below is read only while editing.
  if (extension.mode !== ExtensionModes.Edit) return null;
  // Delete is drawn only while hasSelection is true, so this panel offers no delete request
  // without a selection.
  const { isPlacingByTap, hasSelection } = extension.state;
  return (
    <KzView style={[ViewStyles.extension, styles.panel]}>
      <DualLabelSwitch
        labelOff="Select"
        labelOn="Tap to place"
        value={isPlacingByTap}
        onValueChange={(value) => extension.setPlacingByTap(value)}
      />
      <KzView style={styles.row}>
        <TextButton
          testID="demo_box"
          preset={TextButtonPresets.action}
          {...extension.boxButton.getOnPressProps()}
        >
          Drag a box
        </TextButton>
        <TextButton preset={TextButtonPresets.secondary} onPress={() => extension.showNextAtmosphere()}>
          Next sky
        </TextButton>
        {hasSelection && (
          <TextButton
            preset={TextButtonPresets.primary}
            onPress={() => extension.api.selection.requestDeleteSelection()}
          >
            Delete
          </TextButton>
        )}
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  panel: { gap: 12 },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
});
