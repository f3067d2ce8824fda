/*
 * Builds the 3D scene and the overlay of the capture screen. `mount` reads the flags, creates one
 * entity with a particle system fed by AR feature points, and hands the scene to the view through
 * `info`. `createUi` then renders `Guidance` from the emitter, frame minimum and tips that `mount`
 * stored. Before `mount` and after `unmount` the emitter is null, and there is no overlay.
 */
import type { LayerController } from '#/host/types';
import {
  AssetLib,
  type InputEmitter,
  LifecycleInputs,
  type LifecyclePayload,
  type NimbrelAPI,
  ParticleSystemComponent,
  PersistenceType,
  Scene,
  TransformComponent,
  type ViewUpdateInfo,
} from '#/runtime';
import { minFramesOf } from './captureLimits';
import { type CaptureTip, captureTips } from './captureTips';
import { Guidance } from './Guidance';
import { hasCaptureTools } from './hasCaptureTools';

/** The point budget per device class. */
const BUDGETS = [1500, 3000, 6000];
/**
 * Applies until the device class is known, and stays the limit for a class that has no budget.
 */
const POINT = { maxParticles: 1500, startSize: 0.018 };

/** The capture layer: feature points on the scanned surfaces, and one line of guidance. @public */
export class SpaceLogController implements LayerController {
  private readonly scene = new Scene();
  private inputEmitter: InputEmitter | null = null;
  private minFrames = 0;
  private tips: readonly CaptureTip[] = [];

  mount({ inputEmitter, flagsManager, deviceCapabilities }: NimbrelAPI, info: ViewUpdateInfo): void {
    const flags = flagsManager.getValues();
    this.minFrames = minFramesOf(flags.captureMinFrames);
    // Without the flag the list stays empty, and `Guidance` shows only hints.
    if (flags.enableInteractiveCaptureTips) this.tips = captureTips(hasCaptureTools(flags));
    this.inputEmitter = inputEmitter;

    const points = new ParticleSystemComponent({
      isPlaying: true,
      haptics: false,
      main: POINT,
      renderer: { renderMode: 'Billboard' },
      emission: {
        type: 'ARFeaturePoints',
        colorizePoints: true,
        reluctance: flags.pointReluctance,
        filterType: flags.pointFilterType,
        visualType: flags.pointVisualType,
      },
      surfaces: { isTinted: flags.meshPreview, isGraded: flags.useEnhancedPreview },
      scaleOverLifetime: { lifetime: 0 },
      distanceToCameraScale: { startDistance: 6, endDistance: 12 },
    });
    this.scene
      .createEntity({ persistence: PersistenceType.None })
      .attach(new TransformComponent())
      .attach(points);
    // The class arrives through a callback, which then replaces the starting limit: class 1 gives
    // 3000 points, while a class of 3 has no entry and keeps 1500. `POINT` is spread again so that
    // the start size goes along with the new limit.
    deviceCapabilities.getFillRateClass((fillRate) =>
      points.setState({ main: { ...POINT, maxParticles: BUDGETS[fillRate] ?? POINT.maxParticles } }),
    );
    inputEmitter.on(LifecycleInputs.UPDATE, ({ deltaTime }: LifecyclePayload) => {
      this.scene._time += deltaTime;
    });
    // Handed over last, when the entity already has its particle system.
    info.scene = this.scene;
  }

  unmount(): void {
    this.inputEmitter = null;
  }

  createUi() {
    return (
      this.inputEmitter && <Guidance inputs={this.inputEmitter} minFrames={this.minFrames} tips={this.tips} />
    );
  }

  /** A capture has no shared scene. */
  simulator(): null {
    return null;
  }
}

/**
 * Holds the class, not an instance, so scene, emitter and tips belong to each controller created
 * from it, while `assetLib` is one shared object.
 */
export const spaceLogLayer = {
  layerName: 'SpaceLog',
  controller: SpaceLogController,
  assetLib: new AssetLib(),
};
