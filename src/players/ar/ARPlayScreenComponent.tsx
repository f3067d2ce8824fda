import {
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { ARContext } from '#/app/contexts/ARContext';
import { CameraFailure } from '#/capture/CameraFailure';
import type { HandlesBackPress, PropsOfScreen } from '#/core/types/Navigator';
import { TransitionStates } from '#/core/types/TransitionStates';
import { alerts } from '#/platform/alerts';
import { appState } from '#/platform/appState';
import { announceVisit } from '#/platform/ar';
import { Colors } from '#/ui/appKit/Colors';
import { LoadingOverlay } from '#/ui/appKit/LoadingOverlay';
import { Colors as PanelColors } from '#/ui/panelKit/Colors';
import { useStableCallback } from '#/ui/useStableCallback';
import { LEAVE_TIMEOUT_MS, leaveAfterSave } from '../leaveAfterSave';
import { corners, PlayerButton } from '../PlayerButton';
import { ARPlay } from './ARPlay';
import type { SpaceBrowserTabHandle } from './SpaceBrowserTab';

type Props = PropsOfScreen<'AR_PLAY'> & { ref?: Ref<HandlesBackPress> };

/** Runs a space's layer over the camera, once the device has localized against the space's map. */
export function ARPlayScreenComponent({ navigator, ref, layerName = '', anchor = '', spaceID = '' }: Props) {
  const ar = useContext(ARContext);
  const turnAROn = useStableCallback(() => {
    ar.startAR();
    announceVisit();
  });
  const turnAROff = useStableCallback(() => ar.stopAR());
  const [isCameraBusy, setCameraBusy] = useState(false);
  const tab = useRef<SpaceBrowserTabHandle>(null);
  const [isSaving, setSaving] = useState(false);

  // A layout effect, so that AR stops before the layer inside is destroyed.
  useLayoutEffect(() => {
    try {
      turnAROn();
      return turnAROff;
    } catch {
      // Another screen still has the camera.
      setCameraBusy(true);
    }
  }, [turnAROn, turnAROff]);

  useEffect(() => {
    if (isCameraBusy && navigator.transitionState === TransitionStates.AT_REST) navigator.popScreen();
  }, [isCameraBusy, navigator]);

  // A phone may end an app that it has put away.
  useEffect(() => appState.onChange((state) => void (state !== 'active' && tab.current?.saveEdits())), []);

  const beforeLeaving = useStableCallback(async (leave: () => void) => {
    if (isSaving) return;
    const saved = tab.current?.saveEdits();
    if (!saved) return leave();
    setSaving(true);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<undefined>((resolve) => {
      timer = setTimeout(() => resolve(undefined), LEAVE_TIMEOUT_MS);
    });
    const result = await Promise.race([saved, timeout]);
    clearTimeout(timer);
    setSaving(false);
    leaveAfterSave(result, leave);
  });
  useImperativeHandle(ref, () => ({ handleBackPress: beforeLeaving, handleCover: beforeLeaving }));

  const confirmLeave = () =>
    alerts.show('Leave AR?', '', [
      { text: 'Resume', style: 'cancel' },
      { text: 'Exit', onPress: () => beforeLeaving(() => navigator.popScreen()) },
    ]);

  function restartCamera() {
    turnAROff();
    turnAROn();
  }

  return (
    <View testID="ar_play_screen" style={styles.screen}>
      {!isCameraBusy && <ARPlay tabRef={tab} layerName={layerName} anchor={anchor} spaceID={spaceID} />}
      {ar.sessionState?.state === 'failure' && (
        <CameraFailure reason={ar.sessionState.reason} onRetry={restartCamera} />
      )}
      <PlayerButton
        icon="close"
        label="Leave AR"
        testID="close_player_button"
        onPress={confirmLeave}
        position={[corners.topRight, styles.close]}
      />
      {isSaving && <LoadingOverlay expanded />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.BlackTrue },
  // Matches the editor's bar.
  close: { top: 60, backgroundColor: PanelColors.arNativeUIBackground },
});
