import { type ReactElement, useState } from 'react';
import { saveLayer } from '#/app/layers/saveLayer';
import { createLocalFlagsManager } from '#/core/flags/createLocalFlagsManager';
import type { ComposerController } from '#/editor/composer/ComposerController';
import { composerLayer } from '#/editor/composer/composerLayer';
import { CameraModeCtxProvider, CameraModes } from '#/editor/shell/CameraModeCtx';
import { setRemoteExploreMode } from '#/editor/shell/exploreMode';
import { installExtensions } from '#/extensions/installExtensions';
import { HostAppEvents, WebViewAppEvents } from '#/host/appEvents';
import { SphereProxyGeometryComponent } from '#/host/casting/SphereProxyGeometryComponent';
import { createLayerClient } from '#/host/harness/createLayerClient';
import { type CheckpointResult, InputEmitter, registerComponents, type UserConfig } from '#/runtime';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import type { SpaceSession } from './SpaceSession';

/** These extensions distinguish mouse buttons, so the mouse cannot be emulated as a touch. */
const MOUSE_EXTENSIONS: ReadonlySet<unknown> = new Set(['mesh-crop', 'filter']);

/** The Composer, mounted in a session's harness. It is loaded after the place is on screen. */
export class HostedLayer {
  readonly ui: ReactElement;

  private constructor(
    private readonly session: SpaceSession,
    readonly controller: ComposerController,
  ) {
    this.ui = <LayerUI session={session} />;
  }

  /** Rejects when the layer has no scene to show. */
  static async mount(session: SpaceSession, user: UserConfig | null): Promise<HostedLayer> {
    const { harness, spaceCtx, options } = session;
    const { bridge } = options;
    installExtensions();
    registerComponents([SphereProxyGeometryComponent]);
    setRemoteExploreMode(bridge.isInApp ? 'MobileWeb' : 'SharedLink');

    const emitter = new InputEmitter();
    for (const input of [HostAppEvents.REQUEST_PERMISSIONS, HostAppEvents.LOGGING]) {
      emitter.on(input, (data) => bridge.emit(input, data));
    }
    const layerClient = createLayerClient(composerLayer, bridge.layerSettings());
    const flagsManager = createLocalFlagsManager(bridge.flags());
    await harness.setup({ layerClient, spaceCtx, userConfig: user, flagsManager, emitter });
    // The harness only logs a failed mount.
    if (!harness.getViewUpdateInfo().scene) {
      await harness.destroy();
      throw new Error('The layer has no scene');
    }
    harness.setActive(true);
    const controller = layerClient.controller as ComposerController;
    return new HostedLayer(session, controller);
  }

  emit(input: string, payload?: unknown): void {
    this.session.harness.emit(input, payload);
  }

  needsMouseButtons(): boolean {
    return MOUSE_EXTENSIONS.has(this.controller.extensionManager()?.focus());
  }

  /** Asks the extensions to save, and forces a checkpoint on the next step. */
  requestSave(): void {
    this.emit(WebViewAppEvents.LEGACY_ENABLE_UI, false);
  }

  /** Saves the scene and waits for the extensions' mutations, since the page may be destroyed right after. */
  save(): Promise<CheckpointResult> {
    const { harness, view } = this.session;
    return saveLayer(harness, () => {
      // The save must contain the latest edits.
      view.frames.flush();
      return this.controller.saveEdits();
    });
  }
}

function LayerUI({ session: { harness, view } }: { session: SpaceSession }) {
  const [isFlying, setFlying] = useState(false);
  const toggleMode = () => {
    view._controls.setFlying(!isFlying);
    setFlying(!isFlying);
  };
  return (
    <CameraModeCtxProvider mode={isFlying ? CameraModes.Fly : CameraModes.Inspector} toggleMode={toggleMode}>
      <ErrorBoundary name="The editor">{harness._layerUI}</ErrorBoundary>
    </CameraModeCtxProvider>
  );
}
