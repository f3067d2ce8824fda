/*
 * Runs a small AR scene: mounting creates the simulator and the objects, and input events drive
 * them from then on. Viewport updates cast rays until one finds a floor, where the root entity is
 * placed. The scene time of that moment, kept in placedAt, is what lets the per-frame animation
 * begin to draw the stroke. Frame updates move the scene clock forward, pose the objects and then
 * update the simulator, in that order.
 */
import { StyleSheet, Text } from 'react-native';
import { GenericCaster } from '#/host/casting/GenericCaster';
import { RaycastParams } from '#/host/casting/RaycastParams';
import { createMockSimulator } from '#/host/mocks/createMockSimulator';
import type { LayerClient, LayerController } from '#/host/types';
import {
  AssetLib,
  type Camera,
  HardwareInputs,
  type LayerSimulator,
  LifecycleInputs,
  type LifecyclePayload,
  type NimbrelAPI,
  Quaternion,
  type Scene,
  SpecialEntityManager,
  Vector3,
  type ViewUpdateInfo,
} from '#/runtime';
import { createDemoObjects, type DemoObjects } from './createDemoObjects';
import { makeDraggable } from './makeDraggable';
import { sampleModels } from './sampleModels';
import { strokeSegments } from './strokeSegments';
import { STROKE_MATERIAL } from './strokes';

const UP = new Vector3(0, 1, 0);
/**
 * Nine points with x from -0.5 to 0.5 and a height that stays within 0.07 of zero.
 */
const WAVE = Array.from({ length: 9 }, (_, i) => new Vector3(i * 0.125 - 0.5, Math.sin(i * 1.4) * 0.07, 0));
/** The minimum depth of a floor below eye level, in metres. Tables are higher. */
const MIN_FLOOR_DEPTH = 1.1;
/**
 * At this rate the 60 segments of the stroke take three seconds to appear.
 */
const SEGMENTS_PER_SECOND = 20;
/** The screen point of the floor about two steps ahead. */
const AHEAD = { x: 0, y: -0.72 };

/** Places demo objects on the floor in front of the user. */
class DemoController implements LayerController {
  private layerSimulator: LayerSimulator | null = null;
  private readonly specialEntities = new SpecialEntityManager();
  private readonly segments = strokeSegments(WAVE, 60);
  /**
   * A scratch value shared by animate and placeOnFloor; each fills it immediately before passing
   * it on, so it holds nothing between calls.
   */
  private readonly rotation = new Quaternion();
  /** The scene's time at which the floor was found. */
  private placedAt = Number.POSITIVE_INFINITY;

  async mount(api: NimbrelAPI, info: ViewUpdateInfo): Promise<void> {
    const [simulator, models] = await Promise.all([createMockSimulator(null, info.name), sampleModels()]);
    const scene = simulator.getScene();
    this.layerSimulator = simulator;
    this.specialEntities.mount(api, scene, simulator);
    const objects = createDemoObjects(scene, models);
    // Hands the scene to the caller by writing it into the argument.
    info.scene = scene;

    const caster = new GenericCaster(api);
    this.placeOnFloor(objects, api, caster);
    makeDraggable(objects.ball, api, simulator, caster);
    api.inputEmitter.on(LifecycleInputs.FIXED_UPDATE, () => simulator.fixedUpdate());
    // Animation comes first, so that the simulator update of the same frame already works with the
    // new rotation and segments.
    api.inputEmitter.on(LifecycleInputs.UPDATE, ({ deltaTime }: LifecyclePayload) => {
      this.animate(scene, objects, deltaTime);
      simulator.update();
    });
  }

  async unmount(): Promise<void> {
    this.specialEntities.unmount();
    // The optional calls cover an unmount that comes before mount has stored a simulator.
    this.layerSimulator?.destroy();
    await this.layerSimulator?.synchronizer()?.destroy();
  }

  simulator(): LayerSimulator | null {
    return this.layerSimulator;
  }

  createUi() {
    return <Text style={styles.hint}>Drag the pink ball</Text>;
  }

  private animate(scene: Scene, { windmill, stroke }: DemoObjects, seconds: number): void {
    scene._time += seconds;
    windmill.transform().setOrientation(this.rotation.setFromAxisAngle(UP, scene.time() * 0.8));
    // Until the floor is found placedAt is infinite, the count is minus infinity and the slice is
    // empty. Afterwards the slice starts at the number of instances already present: 1.5 seconds
    // after placement the count is 30, so with 28 instances present, segments 28 and 29 are added.
    // Fractions are cut off, and a count above 60 adds nothing more.
    const segmentCount = (scene.time() - this.placedAt) * SEGMENTS_PER_SECOND;
    for (const segment of this.segments.slice(stroke.state().transforms.length, segmentCount))
      stroke.addInstance(segment);
  }

  private placeOnFloor({ root }: DemoObjects, api: NimbrelAPI, caster: GenericCaster): void {
    const cameraPosition = new Vector3();
    // Allows one cast at a time. Viewport updates that arrive during a cast only refresh
    // cameraPosition, so the hits are compared with the latest camera position.
    let isCasting = false;
    const onViewportUpdated = api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (camera: Camera) => {
      camera.getPosition(cameraPosition);
      if (isCasting) return;
      isCasting = true;
      caster.cast(
        AHEAD,
        (hits) => {
          // Cleared before any return, so that a cast without a floor is followed by another at
          // the next viewport update.
          isCasting = false;
          // With the camera at a height of 1.6, a hit at 0 lies 1.6 below and counts as floor,
          // while a table top at 0.75 lies only 0.85 below and is passed over.
          const floor = hits.find(
            (hit) => cameraPosition.y - hit.getHitPosition(new Vector3()).y > MIN_FLOOR_DEPTH,
          );
          // The check of placedAt keeps a later result from moving objects that are already
          // placed.
          if (!floor || this.placedAt < Number.POSITIVE_INFINITY) return;
          this.placedAt = root.scene().time();
          api.inputEmitter.remove(HardwareInputs.VIEWPORT_UPDATED, onViewportUpdated);
          const position = floor.getHitPosition(new Vector3());
          root.transform().setPosition(position);
          // Turns the z axis of the root towards the camera. A camera straight along z gives
          // atan2(0, 2) = 0, and one straight along x gives a quarter turn. Height is left out, so
          // the objects stay upright.
          const yaw = Math.atan2(cameraPosition.x - position.x, cameraPosition.z - position.z);
          root.transform().setOrientation(this.rotation.setFromAxisAngle(UP, yaw));
        },
        RaycastParams.WorldCast,
      );
    });
  }
}

const styles = StyleSheet.create({
  hint: {
    position: 'absolute',
    top: 32,
    alignSelf: 'center',
    paddingVertical: 9,
    paddingHorizontal: 16,
    borderRadius: 18,
    overflow: 'hidden',
    color: '#fff',
    backgroundColor: 'rgba(16, 16, 20, 0.6)',
  },
});

/**
 * Each call makes a new controller, because the controller holds the state of one mounted layer.
 * The stroke material is registered under its type, the name by which createDemoObjects asks for
 * it.
 */
export function demoLayer(): LayerClient {
  return {
    name: 'Demo',
    controller: new DemoController(),
    assetLib: new AssetLib({ materials: { [STROKE_MATERIAL.type]: STROKE_MATERIAL } }),
  };
}
