/*
 * Assembles the controls that lie over the 3D view and the contexts they read. Canvas size,
 * explore mode and tutorial state come down through nested providers, while focus and mode are
 * read from the extension manager that is handed to the controls as a prop. A separate notice
 * stands in for all of this when the room cannot be joined, and needs none of the providers.
 */
import { StyleSheet } from 'react-native';
import { ConnectNimbrelProvider, type LocalLayerSimulator, type NimbrelAPI } from '#/runtime';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { NoSelect } from '#/ui/panelKit/NoSelect';
import type { ExtensionManager } from '../manager/ExtensionManager';
import { AvatarButton } from './AvatarButton';
import { CanvasUpdatedCtxProvider } from './CanvasUpdatedCtx';
import { ConnectionNotice } from './ConnectionNotice';
import { ExploreBar } from './ExploreBar';
import { ExtensionTutorialCtxProvider, ExtensionTutorialScreen } from './ExtensionTutorial';
import { ExtensionUIContainer } from './ExtensionUIContainer';
import { ExploreModeCtxProvider } from './exploreMode';

interface Props {
  uapi: NimbrelAPI;
  simulator: LocalLayerSimulator;
  extensionManager: ExtensionManager;
  /** Without it there is no avatar switch. */
  enableAvatar?: (enabled: boolean) => void;
}

/** Everything that the editor shows over the 3D view. Its parent must fill the view and let touches through. */
export function ComposerUI({ uapi, simulator, extensionManager, enableAvatar }: Props) {
  // The host may have reported the canvas size before this first render.
  const { width, height } = extensionManager.canvas();
  // The canvas size and explore mode must wrap the avatar switch and the bar, which compute their
  // placement from both. The tutorial provider spans the bar as well as the tutorial screen,
  // because the help button sits in the bar. Among overlapping siblings of equal `zIndex` the
  // later one is drawn on top, so moving a child also changes what it covers.
  return (
    <CanvasUpdatedCtxProvider emitter={uapi.inputEmitter} canvasWidth={width} canvasHeight={height}>
      <ExploreModeCtxProvider viewMode={uapi.viewMode()} layout={uapi.layout()}>
        <ExtensionTutorialCtxProvider extensionManager={extensionManager}>
          <NoSelect>
            <ConnectNimbrelProvider uapi={uapi} simulator={simulator}>
              {enableAvatar && (
                <AvatarButton enableAvatar={enableAvatar} extensionManager={extensionManager} />
              )}
              <ExploreBar uapi={uapi} extensionManager={extensionManager} />
              <ExtensionUIContainer extensionManager={extensionManager} />
              <ConnectionNotice {...{ simulator, extensionManager }} canEdit={uapi.layerSettings.canEdit} />
              <ExtensionTutorialScreen />
            </ConnectNimbrelProvider>
          </NoSelect>
        </ExtensionTutorialCtxProvider>
      </ExploreModeCtxProvider>
    </CanvasUpdatedCtxProvider>
  );
}

/** Replaces the editor when the space's room could not be joined. */
export function JoinFailedNotice() {
  // Takes no props and reads no context, so it can be rendered without an editor. The outer view
  // fills its parent just to center the box, and the alert role lets screen readers announce the
  // text.
  return (
    <KzView style={[StyleSheet.absoluteFill, styles.center]}>
      <KzView role="alert" style={styles.notice}>
        <KzText bold>We couldn't access this space!</KzText>
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  notice: { padding: 16, borderRadius: Constants.innerRadius, backgroundColor: Colors.transparentBackground },
});
