import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { DragFromUIDragManager } from '#/editor/placement/DragFromUIDragManager';
import { clamp, type Entity, Transform, TransformComponent } from '#/runtime';
import { getDeviceFrame, toScenePose } from './deviceFrame';
import { createNoteMaterialComponent, createNoteVisualization, GLTF_DRAGGING } from './noteVisuals';

const BASE_SCALE = 0.3;
const MIN_FACTOR = 0.001;
const FACTOR_PER_SECOND = 4;
const SIZE_PER_METER = 0.2;
const MIN_SIZE = 0.3;
/** Large enough to show around a finger. */
const TOUCH_MAGNIFICATION = 3.5;

/** Carries a new note's marker from the create button into the scene. */
export class SpatialNoteDragManager extends DragFromUIDragManager {
  private scaleFactor = 1;
  private scaleDirection = 1;

  constructor(api: ExtensionAPI) {
    const visualization = createNoteVisualization(
      'SpatialNote-LandingPoint',
      api.scene,
      GLTF_DRAGGING,
      false,
    );
    visualization.attach(createNoteMaterialComponent());
    super(api, visualization, {
      landingPointEnable: true,
      landingPointScale: 0.3,
      onMeshPushDistance: 0.1,
    });
    // The drag follows hits, which are in device coordinates.
    for (const entity of [visualization, this.landingPointLine, this.landingPointPoint]) {
      entity?.transform().setParent(getDeviceFrame(api.scene));
    }
  }

  override startDragging(marker: Entity): void {
    super.startDragging(marker);
    marker.transform().setScale(BASE_SCALE);
    this.scaleFactor = MIN_FACTOR;
  }

  /** Leaves the marker at the destination, in scene coordinates. */
  override endDragging(): void {
    const transform = this.draggedEntity?.tryGet(TransformComponent);
    super.endDragging();
    transform?.setTransform(toScenePose(this.api.scene, transform.getTransform(new Transform())));
  }

  setGeneralScaleFactorDirection(isGrowing: boolean): void {
    this.scaleDirection = isGrowing ? 1 : -1;
  }

  override update(deltaTime: number): void {
    const isMoving = this.shouldUpdateEntity();
    super.update(deltaTime);
    if (!isMoving) return;
    this.scaleFactor = clamp(
      this.scaleFactor + this.scaleDirection * deltaTime * FACTOR_PER_SECOND,
      MIN_FACTOR,
      1,
    );
    const distance = this.lastHitPosition.distanceTo(this.lastRaycastCameraPosition);
    const size = Math.max(
      distance * SIZE_PER_METER * (this.isUsingTouch ? TOUCH_MAGNIFICATION : 1),
      MIN_SIZE,
    );
    const scale = this.scaleFactor * BASE_SCALE;
    this.draggedEntityVisualization?.transform().setScale(scale * size);
    this.landingPointLine?.transform().setScale(scale * this.config.landingPointScale);
    this.landingPointPoint?.transform().setScale(scale * this.config.landingPointScale);
  }
}
