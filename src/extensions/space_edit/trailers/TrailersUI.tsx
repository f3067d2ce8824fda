import { StyleSheet } from 'react-native';
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { ConfirmDialog } from '#/ui/panelKit/dialogs';
import { KzView } from '#/ui/panelKit/KzView';
import { LoadingPanel } from '../LoadingPanel';
import { TimelineView } from './TimelineView';
import { TrailersButtonsView } from './TrailersButtonsView';
import type { TrailersExtension } from './TrailersExtension';

export function TrailersUI({ extension }: { extension: TrailersExtension }) {
  const { state } = extension;
  if (!state.isLoaded) return <LoadingPanel />;
  return (
    <KzView style={[ViewStyles.extension, styles.panel]}>
      <KzView style={styles.ground} />
      <TrailersButtonsView
        isPlaying={state.playing}
        addKeyframeDisabled={state.addKeyframeDisabled}
        addClipDisabled={state.addClipDisabled}
        deleteAndClearDisabled={state.deleteAndClearDisabled}
        saveDisabled={state.saveDisabled}
        onAddKeyframe={() => extension.addFrame()}
        onAddClip={() => extension.addClip()}
        onDelete={() => extension.delete()}
        onClear={() => extension.onShowConfirmClearFrameDialog()}
        onSave={() => extension.saveTrailer()}
      />
      <TimelineView
        numFrames={state.numFrames}
        isPlaying={state.playing}
        shouldLoop={state.loopToStart}
        clips={state.clips}
        onPlayPause={() => extension.togglePlayPause()}
      />
      {state.confirmClearFrames && (
        <KzView style={styles.dialog}>
          <ConfirmDialog
            promptText="Clear all frames?"
            onConfirmCb={() => {
              extension.clearFrames();
              extension.onHideConfirmClearFrameDialog();
            }}
            onCancelCb={() => extension.onHideConfirmClearFrameDialog()}
          />
        </KzView>
      )}
    </KzView>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', paddingBottom: 8 },
  // Keeps the white controls legible over a bright floor.
  ground: {
    position: 'absolute',
    top: 8,
    bottom: 0,
    width: 360,
    maxWidth: '96%',
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.darkOverlay,
    pointerEvents: 'none',
  },
  dialog: { position: 'absolute', right: 0, bottom: '100%', left: 0 },
});
