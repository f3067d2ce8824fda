/*
 * Lays out the trailer tool's labelled icon buttons in one of two rows, depending on whether a
 * preview is playing. It holds no state: the flags and callbacks come from the parent, and each
 * button passes through a shared cell that joins icon and label into one press area.
 */
import { StyleSheet } from 'react-native';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { TextStyles } from '#/ui/panelKit/TextStyles';
import { DISABLED_OPACITY, iconPreset } from '../iconPreset';
import { TrailersConstants } from './TrailersConstants';

/**
 * Used for the label's height and for the button's padding and negative margin, which must stay
 * equal for the press area to cover the label exactly.
 */
const LABEL_HEIGHT = 24;

interface Props {
  isPlaying: boolean;
  addKeyframeDisabled: boolean;
  addClipDisabled: boolean;
  /**
   * One flag serves both DELETE and CLEAR.
   */
  deleteAndClearDisabled: boolean;
  saveDisabled: boolean;
  onAddKeyframe(): void;
  onAddClip(): void;
  onDelete(): void;
  onClear(): void;
  onSave(): void;
}

/** The editing buttons, or SAVE during a preview. */
export function TrailersButtonsView(props: Props) {
  const { saveDisabled, deleteAndClearDisabled } = props;
  if (props.isPlaying) {
    // While saving is disabled, the button shows the confirm icon. It cannot be pressed then, but
    // `isDimmed` is false so that the icon stays at full strength.
    const icon = saveDisabled ? TrailersConstants.SAVE_CONFIRM_ICON_SRC : TrailersConstants.SAVE_ICON_SRC;
    return (
      <KzView key="previewing" style={styles.row}>
        <Cell label="SAVE" icon={icon} disabled={saveDisabled} isDimmed={false} onPress={props.onSave} />
      </KzView>
    );
  }
  // The two rows have different keys, so React builds this one afresh after a preview instead of
  // reusing the cell that was SAVE.
  return (
    <KzView key="editing" style={styles.row}>
      <Cell
        label="+FRAME"
        icon={TrailersConstants.ADD_FRAME_ICON_SRC}
        disabled={props.addKeyframeDisabled}
        onPress={props.onAddKeyframe}
      />
      <Cell
        label="+CLIP"
        icon={TrailersConstants.ADD_CLIP_ICON_SRC}
        disabled={props.addClipDisabled}
        onPress={props.onAddClip}
      />
      <Cell
        label="DELETE"
        icon={TrailersConstants.DELETE_CLIP_ICON_SRC}
        disabled={deleteAndClearDisabled}
        onPress={props.onDelete}
      />
      <Cell
        label="CLEAR"
        icon={TrailersConstants.CLEAR_ICON_SRC}
        size={32}
        disabled={deleteAndClearDisabled}
        onPress={props.onClear}
      />
    </KzView>
  );
}

interface CellProps {
  label: string;
  icon: string;
  size?: number;
  disabled: boolean;
  /**
   * Left out, it follows `disabled`. Pass it only when a disabled button should not look disabled,
   * or the reverse.
   */
  isDimmed?: boolean;
  onPress(): void;
}

/**
 * `disabled` has to be destructured before `isDimmed`, whose default reads it. The size changes
 * the icon alone, as the cell's width is fixed.
 */
function Cell({ label, icon, size = 36, disabled, isDimmed = disabled, onPress }: CellProps) {
  return (
    <KzView style={styles.cell}>
      <ImageButton
        altText={label}
        source={icon}
        preset={iconPreset(size, isDimmed)}
        style={styles.button}
        disabled={disabled}
        onPress={onPress}
      />
      <KzText shadow style={[TextStyles.small, styles.label, isDimmed && styles.dimmed]}>
        {label}
      </KzText>
    </KzView>
  );
}

/**
 * The negative margin takes back the room that the padding adds, so the label lies over the
 * button's lower part. With pointer events off, the label lets presses through to it.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: 84, justifyContent: 'center' },
  cell: { width: 82, alignItems: 'center', justifyContent: 'flex-end' },
  // Reaches below the label, so that pressing the label presses the button.
  button: { paddingBottom: LABEL_HEIGHT, marginBottom: -LABEL_HEIGHT },
  label: { width: 48, height: LABEL_HEIGHT, textAlign: 'center', pointerEvents: 'none' },
  dimmed: { opacity: DISABLED_OPACITY },
});
