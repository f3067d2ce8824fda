/*
 * Draws a small labelled switch over the 3D view and reports its changes through `enableAvatar`.
 * The on/off state lives in this component and is not read back from the callback's owner. Canvas
 * width and explore mode come from contexts and decide the placement, together with the right to
 * edit; the manager's focus and mode decide whether anything is drawn.
 */
import { useContext, useState } from 'react';
import { Pressable, StyleSheet, Switch } from 'react-native';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { ExtensionModes } from '../contract/ExtensionModes';
import { BALL_GAME_EXTENSION, type ExtensionManager } from '../manager/ExtensionManager';
import { SWITCH_COLORS } from '../presets/switchColors';
import { CanvasUpdatedCtx } from './CanvasUpdatedCtx';
import { getAvatarPlacement, getExploreBarBackgroundStyle } from './exploreBarLayout';
import { ExploreModeCtx } from './exploreMode';
import { useExtensionFocus, useExtensionMode } from './managerHooks';

interface Props {
  enableAvatar(enabled: boolean): void;
  extensionManager: ExtensionManager;
}

/** The switch that shows the user's avatar to the room. */
export function AvatarButton({ enableAvatar, extensionManager }: Props) {
  const { width } = useContext(CanvasUpdatedCtx);
  const { exploreMode } = useContext(ExploreModeCtx);
  const { extensionFocus } = useExtensionFocus(extensionManager);
  const { extensionMode } = useExtensionMode(extensionManager);
  // Off at each mount. Returning null below does not unmount the component, so the choice outlasts
  // a round of the ball game.
  const [isOn, setOn] = useState(false);
  // Both the box and the switch end here: the box passes the inverse of the rendered value, the
  // switch its own new value.
  const onValueChange = (value: boolean) => {
    setOn(value);
    enableAvatar(value);
  };
  // The game takes every touch of the view.
  if (extensionFocus === BALL_GAME_EXTENSION && extensionMode === ExtensionModes.Play) return null;
  // Computed after the early return because it calls no hook. The hooks must stay above that
  // return, since React needs the same ones in each render.
  const placement = getAvatarPlacement(exploreMode, width, extensionManager.uapi().layerSettings.canEdit);
  return (
    <KzView
      stopEventPropagation
      pointerEvents="auto"
      style={[getExploreBarBackgroundStyle(exploreMode), styles.box, placement]}
    >
      {/* The switch is small, so its whole box takes the tap. */}
      <Pressable accessible={false} tabIndex={-1} style={styles.target} onPress={() => onValueChange(!isOn)}>
        <Switch
          aria-label="Avatar"
          value={isOn}
          onValueChange={onValueChange}
          {...SWITCH_COLORS}
          style={styles.switch}
        />
        <KzText numberOfLines={1} style={[styles.label, !isOn && styles.off]}>
          Avatar
        </KzText>
      </Pressable>
    </KzView>
  );
}

const styles = StyleSheet.create({
  box: { position: 'absolute' },
  target: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  switch: { transform: [{ scale: 0.7 }] },
  // The shadow keeps the small label legible against a bright sky.
  label: { fontSize: 11, lineHeight: 14, textShadowColor: 'black', textShadowRadius: 3 },
  off: { opacity: 0.85 },
});
