/*
 * Hosts a whole capture: the camera view, the guidance layer, the record button and the way out.
 * The recording itself lives in the `scan` from `useScan`; this screen reports conditions to it
 * through `check`, and calls `begin`, `end` and `discard` after presses and alerts. `scan.phase`
 * decides what is shown and what closing means, while `isBusy` locks the record button during
 * asynchronous steps. Frame counts and failures arrive through `ARContext`, so a new value can end
 * the capture without a press.
 */
import { type Ref, useContext, useEffect, useImperativeHandle, useState } from 'react';
import { ActivityIndicator, Animated, StyleSheet, View } from 'react-native';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { ARContext } from '#/app/contexts/ARContext';
import { ScreenContext } from '#/app/navigation/ScreenContext';
import { AppStateTrigger } from '#/core/device/AppStateTrigger';
import { DisableSleep } from '#/core/device/DisableSleep';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import type { HandlesBackPress, ScreenProps } from '#/core/types/Navigator';
import { TransitionStates } from '#/core/types/TransitionStates';
import { alerts } from '#/platform/alerts';
import { OXLARView } from '#/platform/ar';
import { haptics } from '#/platform/haptics';
import { ChannelLogger } from '#/runtime/logging/log';
import { Animations } from '#/ui/appKit/Animations';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Touchable } from '#/ui/appKit/Touchable';
import { loadLater } from '#/ui/loadLater';
import { useHeldValue } from '#/ui/useHeldValue';
import { CameraFailure } from './CameraFailure';
import { CaptureTools } from './CaptureTools';
import { captureHints } from './captureHints';
import { minFramesOf } from './captureLimits';
import { hasCaptureTools } from './hasCaptureTools';
import { RecordButton } from './RecordButton';
import { useScan } from './useScan';
import { VideoTip } from './VideoTip';

const log = new ChannelLogger('Capture');
const { Configs } = Animations;

/**
 * Loaded on demand. Until the import resolves nothing is drawn in its place, and the camera view
 * and the controls are there without it.
 */
const CaptureLayer = loadLater(() => import('./CaptureLayer').then((file) => file.CaptureLayer), {
  loading: () => null,
});

interface Props extends ScreenProps {
  ref?: Ref<HandlesBackPress>;
}

/** The screen on which a user records a place. */
export const SpaceLogScreenComponent = withNavigationActions(SpaceLog);

function SpaceLog({ navigator, ref }: Props) {
  const analytics = useContext(AnalyticsContext);
  const flags = useContext(FlagsContext).settings;
  const { captureMinFrames, enableAnimatedScreens } = flags;
  const { safeAreaTopInset, safeAreaBottomInset } = useContext(DimensionsContext);
  const { animatedValue, transitionType } = useContext(ScreenContext);
  const { sessionState, mappingState } = useContext(ARContext);
  const { scan, isCameraBusy, restartCamera } = useScan();
  // True while an action waits for its result. It covers the gap between a press and the first
  // frame count, in which a second press would start another attempt.
  const [isBusy, setBusy] = useState(false);
  // Null means that nothing is being mapped, unlike 0, which is a recording without frames so far.
  const frames = mappingState?.progress ?? null;
  const hasCameraFailed = sessionState?.state === 'failure';
  // 'over' counts as well, so the spinner stays when the files are complete and no new recording
  // is offered.
  const isSaving = scan.phase === 'ending' || scan.phase === 'over';
  // Keep showing the count during the exit transition.
  const displayedFrames = useHeldValue(frames, frames === null && scan.phase !== 'ready');

  const hasRecordingFailed = mappingState?.hasFailed;
  useEffect(() => {
    // `check` ignores these values unless a capture is running, so a camera failure before the
    // record press ends nothing. A missing count is passed as 0.
    scan.check({ frames: frames ?? 0, hasCameraFailed, hasRecordingFailed });
  }, [scan, frames, hasCameraFailed, hasRecordingFailed]);

  // The flag only picks the exit animation; the screen is popped either way.
  const leave = () =>
    navigator.popScreen(enableAnimatedScreens ? Configs.SpaceLogTransitionIn : Configs.OldScreenSlideBottom);

  // Another screen has the camera. This one can be popped only after its transition.
  const isAtRest = navigator.transitionState === TransitionStates.AT_REST;
  // The two conditions can come true in either order. Whichever is second runs this effect again
  // and pops the screen.
  useEffect(() => {
    if (isCameraBusy && isAtRest) navigator.popScreen();
  }, [navigator, isCameraBusy, isAtRest]);

  const discard = async () => {
    setBusy(true);
    // A failed deletion is only logged, so that the user can still get out. The screen closes
    // after the attempt has settled, and for that reason `isBusy` is not reset.
    await scan.discard().catch((error) => log.error('A capture could not be deleted', error));
    leave();
  };
  const confirmLeave = () => {
    // A press is ignored while the files are being completed. This test has to come first, because
    // the next one would also match 'ending' and leave at once. 'ready' and 'over' leave without a
    // question, and only a running capture asks.
    if (scan.phase === 'ending') return;
    if (scan.phase !== 'running') {
      leave();
      return;
    }
    alerts.show('Discard this capture?', 'What you have recorded so far will be deleted.', [
      { text: 'Keep recording', style: 'cancel' },
      { text: 'Discard', style: 'destructive', onPress: discard },
    ]);
  };
  // Covering this screen ends the recording, which stays among the pending captures.
  const confirmCover = (proceed: () => void) => {
    // Only a running capture needs consent. In 'ending' and 'over' the recording has already been
    // stopped, so covering the screen interrupts nothing.
    if (scan.phase !== 'running') {
      proceed();
      return;
    }
    alerts.show('Stop recording?', 'What you have recorded so far stays on your profile, under Pending.', [
      { text: 'Keep recording', style: 'cancel' },
      { text: 'Stop', onPress: proceed },
    ]);
  };
  // Without a dependency list the handle is renewed after each render, so the navigator always
  // calls functions that see the current props and flags.
  useImperativeHandle(ref, () => ({ handleBackPress: confirmLeave, handleCover: confirmCover }));

  const record = async () => {
    setBusy(true);
    try {
      // Asked before `begin`, so that a full device gets its own message. If the question itself
      // fails, the user sees the same alert as for a failed start.
      if (await scan.hasSpace()) {
        haptics.impact('medium');
        // Not awaited: a slow or failing write must neither delay the recording nor lead to the
        // alert below.
        captureHints.markStarted().catch((error) => log.warn('Failed to save the capture hints', error));
        await scan.begin();
      } else {
        alerts.show('Your device is almost full', 'Free some storage, then come back to capture this place.');
      }
    } catch (error) {
      // If `begin` rejected, it has already set the phase back to 'ready', so another press makes
      // a new attempt.
      log.error('A capture could not begin', error);
      alerts.show('The recording did not start', 'Please try again.');
    }
    // Reached on every path, because the errors are caught above. Otherwise a failed start would
    // leave the button locked.
    setBusy(false);
  };
  const stop = async () => {
    setBusy(true);
    // Does nothing if a limit or a failure has ended the capture just before the press, so one
    // recording is never reported twice.
    await scan.end('NORMAL');
    // Without a recording, the next one can begin.
    setBusy(scan.phase !== 'ready');
  };

  // Recording needs a finished transition and a session that is past its start. Limited tracking
  // does not prevent it. A failed session passes this test too, but then `CameraFailure` takes the
  // place of the controls.
  const isReady = isAtRest && sessionState !== null && sessionState.state !== 'Starting';
  // Added to the inset, so the button clears the system's bottom bar: an inset of 34 puts it 70
  // above the edge.
  const controls = { bottom: safeAreaBottomInset + 36 };
  return (
    <Animated.View
      testID="space_log_screen"
      style={[styles.screen, transitionType === 'custom' && animatedValue && { opacity: animatedValue }]}
    >
      <StatusBarStyler statusBarStyle="light-content" />
      <DisableSleep />
      <AnalyticsHelper analytics={analytics} screenName="space_log_screen" trace="true" />
      <AppStateTrigger onBackground={() => scan.check({ isInBackground: true })} />
      <OXLARView style={StyleSheet.absoluteFill} />
      {!isCameraBusy && <CaptureLayer isGuiding={!isSaving && !hasCameraFailed} />}
      {sessionState?.state === 'Starting' && (
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.White} style={styles.spinner} />
      )}
      {hasCameraFailed ? (
        <CameraFailure reason={sessionState.reason} onRetry={restartCamera} />
      ) : (
        <View style={[styles.controls, controls]}>
          {flags.enableVideoCaptureTips && isReady && scan.phase === 'ready' && <VideoTip />}
          <View style={styles.recording}>
            {hasCaptureTools(flags) && frames !== null && !isSaving && <CaptureTools />}
            <RecordButton
              frames={displayedFrames}
              minFrames={minFramesOf(captureMinFrames)}
              isSaving={isSaving}
              disabled={isBusy || !isReady}
              onPress={displayedFrames === null ? record : stop}
            />
          </View>
        </View>
      )}
      <Touchable
        testID="close_capture_button"
        label="Close"
        onPress={confirmLeave}
        style={[styles.close, { top: safeAreaTopInset + 12 }]}
      >
        <Icon name="close" size={16} color={Colors.White} />
      </Touchable>
    </Animated.View>
  );
}

/**
 * The control strip spans the full width, so `box-none` leaves its empty parts open to touches on
 * the view below. The spinner covers the whole screen and takes no touches, so the close button
 * keeps working during the start.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: Colors.BlackTrue },
  spinner: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  controls: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  recording: { width: '100%', alignItems: 'center', pointerEvents: 'box-none' },
  close: {
    position: 'absolute',
    left: 16,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(9, 16, 43, 0.5)',
  },
});
