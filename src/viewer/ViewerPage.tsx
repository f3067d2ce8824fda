import { createElement, useCallback, useSyncExternalStore } from 'react';
import { createPortal } from 'react-dom';
import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native';
import { TouchLayer } from '#/host/touch/TouchLayer';
import { Colors } from '#/ui/appKit/Colors';
import { ProblemMessage } from './ProblemMessage';
import type { SpaceSession } from './SpaceSession';
import type { Viewer } from './Viewer';

/** The whole page, back to front: canvas, touch layer, the layer's interface, messages. */
export function ViewerPage({ viewer }: { viewer: Viewer }) {
  const { session, phase, problem } = useSyncExternalStore(viewer.subscribe, () => viewer.state);
  return (
    <View style={styles.page} testID={`viewer_${phase}`}>
      {session && <Canvas session={session} />}
      <View style={styles.overlay}>{session?.layer?.ui}</View>
      {phase !== 'ready' && !problem && (
        <View style={phase === 'loading' ? styles.loading : styles.joining}>
          <ActivityIndicator
            size={phase === 'loading' ? 'large' : 'small'}
            color={Colors.White}
            accessibilityLabel="Loading"
          />
        </View>
      )}
      {problem && (
        <ProblemMessage
          problem={problem}
          isInApp={viewer.isInApp}
          onRetry={viewer.retry}
          onDismiss={viewer.dismiss}
        />
      )}
    </View>
  );
}

function Canvas({ session: { view, input } }: { session: SpaceSession }) {
  const attach = useCallback(
    (host: HTMLElement | null) => host?.append(view.stage.canvas, view.surface),
    [view],
  );
  return (
    <>
      {createElement('div', { ref: attach, style: { position: 'absolute', inset: 0 } })}
      {createPortal(<TouchLayer input={input.touches} />, view.surface)}
    </>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    overflow: 'hidden',
    backgroundColor: '#212336',
    // A pinch on a panel must not zoom the page: the 3D view takes the pinch that would undo it.
    ...({ touchAction: 'pan-x pan-y' } as ViewStyle),
  },
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  loading: { ...StyleSheet.absoluteFill, justifyContent: 'center', backgroundColor: '#212336' },
  joining: { position: 'absolute', top: 58, alignSelf: 'center', pointerEvents: 'none' },
});
