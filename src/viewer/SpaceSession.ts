import { GameLoopEvents, GameLoopManager } from '#/host/harness/GameLoopManager';
import { LayerClientHarness } from '#/host/harness/LayerClientHarness';
import { withTimeout } from '#/platform/withTimeout';
import { describeSpace } from '#/players/mapData/describeSpace';
import {
  HardwareInputs,
  type MapDataServiceInterface,
  SpaceCtxImplementation,
  type UserConfig,
  ViewModes,
} from '#/runtime';
import type { AppBridge } from './AppBridge';
import type { Backend, MappedSpace } from './Backend';
import { createPlatformContext } from './createPlatformContext';
import type { HostedLayer } from './HostedLayer';
import { ViewerInput } from './input/ViewerInput';
import { log } from './log';
import { type Problem, ProblemError } from './problems';
import { LAYER_NAME } from './spaceIDOfPath';
import type { Pose } from './view/CameraMotion';
import { getInitialPose, type Point } from './view/getInitialPose';
import { SpaceView } from './view/SpaceView';

export interface SessionOptions {
  space: MappedSpace;
  mapData: MapDataServiceInterface;
  /** Resolves to the camera positions of the capture. */
  fetchFrames(): Promise<readonly Point[]>;
  bridge: AppBridge;
  backend: Backend;
  /** Shows a problem to the user; undefined hides it. */
  report(problem: Problem | undefined): void;
}

/** Without the camera positions, the place is shown from above. */
const FRAMES_TIMEOUT_MS = 10_000;

/** One open space: its view, inputs, frame loop and layer. */
export class SpaceSession {
  readonly view: SpaceView;
  readonly input: ViewerInput;
  readonly harness: LayerClientHarness;
  readonly spaceCtx: SpaceCtxImplementation;
  /** Set once the layer is mounted. */
  layer: HostedLayer | undefined;
  private readonly loop: GameLoopManager;
  private readonly lifetime = new AbortController();

  constructor(readonly options: SessionOptions) {
    const { space, mapData, bridge, backend, report } = options;
    const { signal } = this.lifetime;
    const makeRepublishableCb = () => bridge.makeRepublishable();
    const description = { ...describeSpace(space, LAYER_NAME), makeRepublishableCb };
    this.spaceCtx = new SpaceCtxImplementation(description, mapData, true);
    try {
      this.view = new SpaceView(this.spaceCtx, (isLost) => report(isLost ? 'contextLost' : undefined));
    } catch (error) {
      throw new ProblemError('noWebGL', error);
    }
    if (space.name) document.title = space.name;

    const platform = createPlatformContext(bridge);
    platform.viewUtils.setViewMode(ViewModes.REMOTE);
    platform.viewUtils.setFromViewInterface(this.view);
    this.harness = new LayerClientHarness(platform, backend.halcyra, backend.graphQL, null, this.view);
    this.input = new ViewerInput(this.view.surface, this.harness, {
      isMouseAFinger: () => bridge.isInApp && !this.layer?.needsMouseButtons(),
      signal,
    });
    this.loop = new GameLoopManager(this.harness, this.view);
    this.loop.on(GameLoopEvents.LOOP, (frameTimeMs) => {
      const camera = this.view.updateCamera(frameTimeMs, this.input.pressedKeys);
      this.harness.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
    });
    window.addEventListener('resize', this.resize, { signal });
    document.addEventListener('visibilitychange', this.onVisibilityChange, { signal });
    this.resize();
  }

  /** Loads the coarsest mesh and renders the first frame, from `pose` if one is given. */
  async showPlace(pose?: Pose): Promise<void> {
    const { place, _controls: controls } = this.view;
    const [frames] = await Promise.all([
      withTimeout(this.options.fetchFrames(), FRAMES_TIMEOUT_MS).catch((error) => {
        log.warn('The camera path could not be fetched', error);
        return [];
      }),
      place.loadCoarsest().catch((error) => Promise.reject(new ProblemError('noMesh', error))),
    ]);
    if (this.lifetime.signal.aborted) return;
    const { eye, target } = getInitialPose(frames, place, this.view.stage.camera);
    controls.lookAt(eye, target);
    if (pose) {
      controls.setPosition(pose.position);
      controls.setQuaternion(pose.quaternion);
    }
    this.loop.start();
    // Let the first frame reach the screen before the slower work begins.
    await new Promise((resolve) => this.view.requestAnimationFrame(resolve));
    place.refine(eye, frames);
  }

  async mountLayer(user: UserConfig | null): Promise<void> {
    const { signal } = this.lifetime;
    let layer: HostedLayer;
    try {
      const { HostedLayer } = await import('./HostedLayer');
      if (signal.aborted) return;
      layer = await HostedLayer.mount(this, user);
    } catch (error) {
      throw new ProblemError('noLayer', error);
    }
    this.layer = layer;
    this.view._controls.ignoreFocusUntilInput();
    this.resize();
  }

  /** The current viewpoint, once the place is on screen. */
  pose(): Pose | undefined {
    return this.loop.numSteps > 0 ? this.view._controls.pose() : undefined;
  }

  dispose(): void {
    this.lifetime.abort();
    this.loop.stop();
    this.harness.destroy();
    this.view.dispose();
  }

  private readonly resize = (): void => {
    const canvas = { width: window.innerWidth, height: window.innerHeight };
    this.view.resize(canvas.width, canvas.height);
    this.harness.emit(HardwareInputs.CANVAS_UPDATED, canvas);
  };

  /** A hidden page may be closed without another frame. */
  private readonly onVisibilityChange = (): void => {
    if (document.hidden) this.layer?.requestSave();
    this.view.frames.flush();
  };
}
