/*
 * Implements the View/Edit switch in three layers. The container reads mode and rights from the
 * manager, the controller owns the animations and chooses what a press does, and the
 * presentational part draws what the controller passes to its `children` function. A press on Edit
 * either sets the mode, which comes back as a prop and starts the fade, or, in a locked space,
 * leaves the mode alone and runs the note's animation.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { selectedProps } from '#/ui/accessibilityProps';
import { BidirectionalAnimation, UnidirectionalAnimation } from '#/ui/panelKit/animations';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import { type ExtensionMode, ExtensionModes } from '../contract/ExtensionModes';
import type { ExtensionManager } from '../manager/ExtensionManager';
import { TOGGLE_WIDTH } from './exploreBarLayout';
import { useExtensionMode } from './managerHooks';

/** @public */
export const VIEW_TOGGLE_COLORS = [Colors.pink, Colors.purple] as const;
/** @public */
export const EDIT_TOGGLE_COLORS = [Colors.peach, Colors.pink] as const;

const FADE_MS = 100;
/**
 * Covers the whole life of the note. With the ranges used below it stays opaque for three
 * quarters, 2250 ms, and fades out in the last 750 ms.
 */
const LOCK_NOTE_MS = 3000;

type Opacity = Animated.Value | Animated.AnimatedInterpolation<number | string>;

interface Appearance {
  backgroundColor: string;
  isRowLayout: boolean;
}

/** The View/Edit switch. Only users who may edit the space see it. */
export function ExtensionModeToggleContainer({
  extensionManager,
  ...appearance
}: Appearance & { extensionManager: ExtensionManager }) {
  const { extensionMode, setExtensionMode } = useExtensionMode(extensionManager);
  // This `canEdit` is the user's right to edit. Further down, the prop of the same name carries
  // `isEditable`, the state of the space, so the two must not be mixed up.
  if (!extensionManager.uapi().layerSettings.canEdit) return null;
  return (
    <ExtensionModeToggleController
      isEditable={extensionManager.isEditable()}
      mode={extensionMode}
      setMode={setExtensionMode}
      {...appearance}
    >
      {(toggle) => <ExtensionModeTogglePresentational {...toggle} />}
    </ExtensionModeToggleController>
  );
}

interface ToggleProps extends Appearance {
  onPressEdit(): void;
  onPressPlay(): void;
  isEdit: boolean;
  /** False while the space is locked. */
  canEdit: boolean;
  /** 1 shows View as selected, 0 Edit. */
  animatedOpacity: Opacity;
  /** Null until Edit has been refused. */
  animatedOpacityAffordance: Opacity | null;
}

/**
 * `children` is a function here, which keeps the animation logic apart from the drawing.
 */
interface ControllerProps extends Appearance {
  isEditable: boolean;
  mode: ExtensionMode;
  setMode(mode: ExtensionMode): void;
  children(toggle: ToggleProps): ReactNode;
}

/** @public */
export function ExtensionModeToggleController({
  isEditable,
  mode,
  setMode,
  children,
  ...appearance
}: ControllerProps) {
  const isEdit = mode === ExtensionModes.Edit;
  // The initializer runs once per mount, so both animations keep their identity and progress
  // across renders. The fade starts at the value that fits the current mode, 0 for Edit and 1 for
  // View, so the first effect has no distance to animate.
  const [{ fade, lockNote }] = useState(() => ({
    fade: new BidirectionalAnimation({
      initialValue: isEdit ? 0 : 1,
      inDuration: FADE_MS,
      outDuration: FADE_MS,
      useNativeDriver: true,
    }),
    lockNote: new UnidirectionalAnimation({
      duration: LOCK_NOTE_MS,
      easing: Easing.linear,
      inputRange: [0, 0.75, 1],
      outputRange: [1, 1, 0],
      useNativeDriver: true,
    }),
  }));
  const [lockNoteOpacity, setLockNoteOpacity] = useState<Opacity | null>(null);

  // The cleanup runs before each change of mode as well as on unmount. It stops a fade that is
  // still under way before the opposite one starts, and ends a running lock note.
  useEffect(() => {
    if (isEdit) fade.startAnimatingOut();
    else fade.startAnimatingIn();
    return () => {
      fade.stopAnimating();
      lockNote.stopAnimating();
    };
  }, [isEdit, fade, lockNote]);

  const refuseEdit = () => {
    // The first refusal creates the interpolation and later ones reuse it, so repeated presses
    // restart the same note. It is not set back to null afterwards: the faded note stays mounted
    // at opacity 0.
    setLockNoteOpacity((opacity) => opacity ?? lockNote.getInterpolation());
    lockNote.startAnimating();
  };
  return children({
    ...appearance,
    // View stays available in a locked space, while Edit is bound to one of two handlers in each
    // render, according to the lock.
    onPressPlay: () => setMode(ExtensionModes.Play),
    onPressEdit: isEditable ? () => setMode(ExtensionModes.Edit) : refuseEdit,
    isEdit,
    canEdit: isEditable,
    animatedOpacity: fade.getInterpolation(),
    animatedOpacityAffordance: lockNoteOpacity,
  });
}

/** @public */
export function ExtensionModeTogglePresentational(props: ToggleProps) {
  // One animated value serves both pills, since Edit uses 1 minus it: at 0.3, the Edit pill has
  // opacity 0.7. A pill is mounted only while its option is selected, so on a change from View to
  // Edit the old pill goes at once and the new one fades in.
  const { onPressEdit, onPressPlay, isEdit, canEdit, animatedOpacity, backgroundColor, isRowLayout } = props;
  const isView = !isEdit || !canEdit;
  return (
    <KzView
      stopEventPropagation
      pointerEvents="auto"
      style={[styles.box, isRowLayout ? styles.row : styles.column, { backgroundColor }]}
    >
      <KzTouchableOpacity {...selectedProps(isView)} style={styles.option} onPress={onPressPlay}>
        <ToggledModeContainer
          text="View"
          isSelected={isView}
          colors={VIEW_TOGGLE_COLORS}
          opacity={animatedOpacity}
        />
      </KzTouchableOpacity>
      <KzTouchableOpacity {...selectedProps(isEdit)} style={styles.option} onPress={onPressEdit}>
        <ToggledModeContainer
          text="Edit"
          isSelected={isEdit}
          colors={EDIT_TOGGLE_COLORS}
          opacity={Animated.subtract(1, animatedOpacity)}
        />
      </KzTouchableOpacity>
      <EditLockedVideoAffordance {...props} />
    </KzView>
  );
}

interface OptionProps {
  text: string;
  isSelected: boolean;
  colors: readonly [string, string];
  opacity: Opacity;
}

/** @public */
export function ToggledModeContainer({ text, isSelected, colors, opacity }: OptionProps) {
  // The pill is absolutely positioned and takes no room, so mounting it does not move the label.
  return (
    <>
      {isSelected && (
        <Animated.View style={[styles.pill, { opacity }]}>
          <LinearGradient colors={colors} angle={45} style={StyleSheet.absoluteFill} />
        </Animated.View>
      )}
      <KzText bold={isSelected} style={styles.label}>
        {text}
      </KzText>
    </>
  );
}

type AffordanceProps = Pick<ToggleProps, 'canEdit' | 'animatedOpacityAffordance' | 'backgroundColor'>;

/** Explains, for a few seconds, why Edit was refused. @public */
export function EditLockedVideoAffordance({
  canEdit,
  animatedOpacityAffordance: opacity,
  backgroundColor,
}: AffordanceProps) {
  // Needs a past refusal and a lock that still holds. Once the space becomes editable, the note
  // disappears without waiting for its fade.
  if (canEdit || !opacity) return null;
  return (
    <Animated.View role="alert" style={[styles.note, { backgroundColor, opacity }]}>
      <KzText bold style={styles.label}>
        Edit locked while video preview is processing
      </KzText>
    </Animated.View>
  );
}

/**
 * Shared by option and pill, so that the pill spans the full width of its option. Two options of
 * height 48 fill the column's height of 96.
 */
const OPTION_WIDTH = 54;
/**
 * The note starts at the middle of the switch and is pulled back by half of this, 100, which
 * centers it below. Width and margin both derive from it and stay in step.
 */
const NOTE_WIDTH = 200;

const styles = StyleSheet.create({
  box: { borderRadius: Constants.innerRadius, alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', width: TOGGLE_WIDTH, height: 48 },
  column: { width: 70, height: 96 },
  option: { width: OPTION_WIDTH, height: 48, alignItems: 'center', justifyContent: 'center' },
  pill: { position: 'absolute', width: OPTION_WIDTH, height: 32, borderRadius: 8, overflow: 'hidden' },
  // Positioned, so that it is drawn above the pill in a browser too.
  label: { position: 'relative', fontSize: 14, textAlign: 'center' },
  note: {
    position: 'absolute',
    top: '100%',
    left: '50%',
    width: NOTE_WIDTH,
    marginTop: 8,
    marginLeft: -NOTE_WIDTH / 2,
    padding: 10,
    borderRadius: Constants.coachmarkRadius,
    pointerEvents: 'none',
  },
});
