/*
 * Lays out the bar at the top of the view and decides which of its controls apply. Layout helpers
 * turn canvas width, explore mode and editing rights into offsets, and one `slot` object gives the
 * help and camera buttons the same look. The camera button does not change the mode directly: it
 * hands the toggle to the manager, which first has to settle whether an extension holds the
 * camera.
 */
import { useContext } from 'react';
import { StyleSheet } from 'react-native';
import { type NimbrelAPI, ViewModes } from '#/runtime';
import { KzView } from '#/ui/panelKit/KzView';
import { ExtensionModes } from '../contract/ExtensionModes';
import { BALL_GAME_EXTENSION, type ExtensionManager } from '../manager/ExtensionManager';
import { BarButton, type BarSlotProps } from './BarButton';
import { CameraModeCtx, CameraModes } from './CameraModeCtx';
import { CanvasUpdatedCtx } from './CanvasUpdatedCtx';
import { ExtensionModeToggleContainer } from './ExtensionModeToggle';
import { ExtensionTutorialButton } from './ExtensionTutorial';
import {
  getBarPlacement,
  getExploreBarBackgroundStyle,
  getSpacerSize,
  getTutorialOffset,
  isRowLayout,
  SLOT,
} from './exploreBarLayout';
import { ExploreModeCtx } from './exploreMode';
import { useExtensionFocus, useExtensionMode } from './managerHooks';

/** The controls at the top of the view: help, the View/Edit switch and the camera mode. */
export function ExploreBar({
  uapi,
  extensionManager,
}: {
  uapi: NimbrelAPI;
  extensionManager: ExtensionManager;
}) {
  const { width } = useContext(CanvasUpdatedCtx);
  const { exploreMode } = useContext(ExploreModeCtx);
  // True in both modes while the game has the focus, and raises the bar; `isPlaying` is narrower
  // and only hides the camera button.
  const isGame = useExtensionFocus(extensionManager).extensionFocus === BALL_GAME_EXTENSION;
  // The hook stands to the left of `&&` so that it runs in each render. Behind `isGame` it would
  // sometimes be skipped, which breaks React's order of hooks.
  const isPlaying = useExtensionMode(extensionManager).extensionMode === ExtensionModes.Play && isGame;
  const { canEdit } = uapi.layerSettings;
  const isAR = uapi.viewMode() === ViewModes.AR;
  // The flag alone is not enough: the button also asks the camera context, which a view has to
  // provide.
  const hasCameraModes = !isAR && Boolean(uapi.flagsManager.getValues().enableCameraModes);
  const tutorialOffset = getTutorialOffset({
    isDesktop: uapi.layout() === 'Desktop',
    isAR,
    canEdit,
    hasCameraModes,
    width,
  });
  const background = getExploreBarBackgroundStyle(exploreMode);
  const iconSize = uapi.layout() === 'Mobile' ? 18 : 24;
  const slot: BarSlotProps = {
    // A visible container gets the background, and the button inside it brings the slot's size. An
    // invisible one has no button, so the container takes that size itself and the View/Edit
    // switch does not shift.
    getContainerStyle: (visible) => (visible ? background : SLOT),
    buttonStyleOverrides: { button: { ...SLOT, margin: 0 }, image: { width: iconSize, height: iconSize } },
  };
  return (
    // The game's screens capture every touch, so raise the bar to keep Edit reachable.
    <KzView style={[styles.bar, getBarPlacement(exploreMode, width), { zIndex: isGame ? 1 : 0 }]}>
      <KzView style={{ left: tutorialOffset }}>
        <ExtensionTutorialButton {...slot} />
      </KzView>
      <KzView style={{ marginHorizontal: getSpacerSize(exploreMode, width, canEdit) }}>
        <ExtensionModeToggleContainer
          extensionManager={extensionManager}
          backgroundColor={background.backgroundColor}
          isRowLayout={isRowLayout(exploreMode, width)}
        />
      </KzView>
      {/* While it is played, the game keeps the camera. */}
      <CameraModeToggleButton
        enabled={hasCameraModes && !isPlaying}
        extensionManager={extensionManager}
        {...slot}
      />
    </KzView>
  );
}

/** Switches between orbiting and the first-person view. Its icon shows the current mode. @public */
export function CameraModeToggleButton({
  enabled,
  extensionManager,
  ...slot
}: BarSlotProps & { enabled: boolean; extensionManager: ExtensionManager }) {
  // Without a provider above, the context's default has `enabled` false, so the button stays
  // hidden.
  const camera = useContext(CameraModeCtx);
  // The label names the mode that a press leads to, the icon the present one. In `Fly` that is
  // "Switch to orbit view" beside the first-person icon.
  const isFlying = camera.mode === CameraModes.Fly;
  return (
    <BarButton
      {...slot}
      visible={enabled && camera.enabled}
      label={isFlying ? 'Switch to orbit view' : 'Switch to first-person view'}
      iconPath={isFlying ? '/general/first_person.png' : '/general/third_person.png'}
      onPress={() => extensionManager.releaseCamera(camera.toggleMode)}
    />
  );
}

const styles = StyleSheet.create({ bar: { position: 'absolute', flexDirection: 'row' } });
