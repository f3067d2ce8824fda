import { useContext, useState } from 'react';
import { StyleSheet } from 'react-native';
import { TextButtonPresets } from '#/editor/presets/buttonPresets';
import { CanvasUpdatedCtx } from '#/editor/shell/CanvasUpdatedCtx';
import { Colors } from '#/ui/panelKit/Colors';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { TextButton } from '#/ui/panelKit/TextButton';
import { TextStyles } from '#/ui/panelKit/TextStyles';
import { RemoteImage } from '#/ui/RemoteImage';
import { EditableText } from './EditableText';
import type { ProcessingOptions } from './MeshCropExtension';
import { RoundButton } from './RoundButton';
import { getPanelWidth, SaveAsConstants, TEXTURE_LEVELS, UITestIDs } from './SaveAsConstants';
import { Slider } from './Slider';

const { MAX_CHARACTERS, DEFAULT_CAPTURE_ASSET_NAME_TEXT, DEFAULT_VERTEX_BUDGET, DEFAULT_VERTEX_BUDGET_TEXT } =
  SaveAsConstants;

/** Parses "800" or "6.5k". Returns null for anything else. */
function parseVertexBudget(text: string): number | null {
  const match = /^(?:(\d+)|(\d+(?:\.\d+)?)k)$/i.exec(text.trim());
  const budget = match && (match[1] ? Number(match[1]) : Math.round(Number(match[2]) * 1000));
  return Number.isSafeInteger(budget) ? budget : null;
}

interface Props {
  startDisabled: boolean;
  toggleSaveAsPanel(): void;
  startProcessing(options: ProcessingOptions): void;
}

/** The form that requests a new capture asset from the cropped mesh. */
export function SaveAsPanel({ startDisabled, toggleSaveAsPanel, startProcessing }: Props) {
  const width = getPanelWidth(useContext(CanvasUpdatedCtx).width);
  const [nameText, setNameText] = useState<string>(DEFAULT_CAPTURE_ASSET_NAME_TEXT);
  const [vertexText, setVertexText] = useState<string>(DEFAULT_VERTEX_BUDGET_TEXT);
  // Kept on blur only: the digits that remain while a text is being erased are not a choice.
  const [lastValidBudget, setLastValidBudget] = useState<number>(DEFAULT_VERTEX_BUDGET);
  const [textureLevel, setTextureLevel] = useState<number>(TEXTURE_LEVELS.MEDIUM);
  const vertexBudget = parseVertexBudget(vertexText) ?? lastValidBudget;
  return (
    <KzView style={[styles.panel, { width }]}>
      <KzView style={styles.row}>
        <RoundButton label="Back" icon={SaveAsConstants.BACK_ICON_SRC} onPress={toggleSaveAsPanel} />
      </KzView>
      <KzView pointerEvents="auto" stopEventPropagation style={styles.section}>
        <KzText style={TextStyles.caption}>New Capture Asset</KzText>
        <KzView style={styles.row}>
          <RemoteImage aria-hidden uri={SaveAsConstants.TYPE_OBJECT_ICON_SRC} style={styles.typeIcon} />
          <KzView style={styles.grow}>
            <EditableText
              testID={UITestIDs.EditableTextName}
              value={nameText}
              maxCharacters={MAX_CHARACTERS}
              defaultText={DEFAULT_CAPTURE_ASSET_NAME_TEXT}
              inputStyle={[styles.field, styles.nameField]}
              onTextChangedCb={setNameText}
            />
          </KzView>
        </KzView>
      </KzView>
      <KzView pointerEvents="auto" stopEventPropagation style={styles.section}>
        <KzText style={TextStyles.caption}>Vertex Budget</KzText>
        <KzView style={styles.row}>
          <Slider sliderStyle={styles.slider} />
          <EditableText
            testID={UITestIDs.EditableTextVertexBudget}
            label="Vertex Budget"
            value={vertexText}
            maxCharacters={MAX_CHARACTERS}
            defaultText={DEFAULT_VERTEX_BUDGET_TEXT}
            inputStyle={[styles.field, styles.budgetField]}
            onTextChangedCb={setVertexText}
            editingTextChangedCb={(_, text) => setLastValidBudget((last) => parseVertexBudget(text) ?? last)}
          />
        </KzView>
        <KzText style={TextStyles.caption}>Texture</KzText>
        <KzView style={styles.row}>
          {Object.values(TEXTURE_LEVELS).map((level) => (
            <KzView key={level} style={styles.grow}>
              <TextButton
                preset={textureButton}
                selected={level === textureLevel}
                onPress={() => setTextureLevel(level)}
              >
                {String(level)}
              </TextButton>
            </KzView>
          ))}
        </KzView>
      </KzView>
      <TextButton
        preset={startDisabled ? TextButtonPresets.secondary : TextButtonPresets.action}
        styleOverrides={{ button: styles.start, text: startDisabled && styles.greyed }}
        disabled={startDisabled}
        onPress={() => startProcessing({ name: nameText, vertexBudget, textureLevel })}
      >
        START PROCESSING
      </TextButton>
      <KeyboardSpacer />
    </KzView>
  );
}

const textureButton = StyleSheet.create({
  button: { margin: 0, paddingHorizontal: 0, borderWidth: 1, borderColor: Colors.gray },
  buttonSelected: { backgroundColor: Colors.white, borderColor: Colors.white },
  text: { color: Colors.gray },
  textSelected: { color: Colors.black },
});

const styles = StyleSheet.create({
  panel: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  grow: { flex: 1 },
  section: { gap: 8, padding: 12, borderRadius: 16, backgroundColor: Colors.transparentBackground },
  typeIcon: { width: 28, height: 28 },
  field: { fontSize: SaveAsConstants.EDITABLE_TEXT_SIZE, margin: 0, paddingHorizontal: 12 },
  nameField: { width: '100%' },
  budgetField: { width: 84, textAlign: 'center' },
  slider: { width: 168, flexShrink: 1 },
  start: { height: 44, margin: 0 },
  greyed: { color: Colors.gray },
});
