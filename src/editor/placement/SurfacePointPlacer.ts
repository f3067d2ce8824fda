import type { GenericCasterHit } from '#/host/casting/GenericCasterHit';
import { GenericCasterRaycastTypes, RaycastParams } from '#/host/casting/RaycastParams';
import { AxisEnum, rotateBy } from '#/host/manipulation/rotations';
import type { PointerPayload } from '#/host/types';
import {
  type Box3,
  type Camera,
  type Entity,
  type EntityID,
  MouseCodes,
  NativeEventInputs,
  Plane,
  type Range,
  type Ray,
  type Transform,
  Vector3,
} from '#/runtime';
import { AtmosphericsManager } from '../atmospherics/AtmosphericsManager';
import type { ExtensionAPI } from '../contract/ExtensionAPI';
import { DragSelectInputProcessor } from '../gestures/DragSelectInputProcessor';
import { setVisible } from '../setVisible';
import { bringIntoView } from './bringIntoView';
import type { CatalogItem, PlaceCallback } from './cloneAndPlaceEntity';
import { isTooFar } from './isTooFar';
import { PreviewPlacer } from './PreviewPlacer';

const UP = new Vector3(0, 1, 0);
/** The height of the floor that is assumed where the pointer misses the mesh, unless the sky has a ground. */
const FLOOR_HEIGHT = -1.5;
/** How far from the camera a pointer that meets no surface nearby places at most, in metres. */
const FALLBACK_DISTANCE = 3;
/** How much of the view's width an object may fill, and the least of it that is left for one at the edge. */
const FILLED_SHARE = 0.85;
const MIN_SHARE = 0.4;

const toCamera = new Vector3();

const isPlace = (hit: GenericCasterHit) => hit.getHitType() === GenericCasterRaycastTypes.PhysicsCast;

/** Places objects in the remote view: a tap puts a copy of the preview on the surface, in full view of the camera. */
export class SurfacePointPlacer extends PreviewPlacer {
  private readonly gestures: DragSelectInputProcessor;
  /** The object that the pointer went down on, if it was not the place itself. */
  private touchedID: EntityID | null = null;
  private scale = 1;

  constructor(
    private readonly api: Pick<ExtensionAPI, 'inputEmitter' | 'scene' | 'viewUtils'>,
    preview: Entity | null,
    private readonly scaleRange: Range,
    private readonly raycaster: ExtensionAPI['raycaster'],
    onPlace?: PlaceCallback | null,
  ) {
    super(api.inputEmitter, preview, onPlace);
    const { inputEmitter, viewUtils } = api;
    this.listeners.registerListener(NativeEventInputs.POINTER_DOWN, this.movePreview);
    this.gestures = new DragSelectInputProcessor(inputEmitter, {
      touchCount: 1,
      mouseButton: MouseCodes.PRIMARY,
    });
    this.gestures.onPointerSelect(({ maxPointers, getCamera }) => {
      if (maxPointers === 1 && this.preview) {
        const { transform } = this.preview.transform().getMutableState();
        const bounds = viewUtils.getBounds(this.preview.id());
        const camera = getCamera();
        this.fitWidth(transform, bounds, camera);
        bringIntoView(transform, bounds, camera, this.castObstacles);
        // It may be closer now.
        this.fitWidth(transform, bounds, camera);
        this.place();
      }
      this.reset();
    });
    this.gestures.onPointerDragEnd(() => this.reset());
  }

  override setEntity(entity: Entity | null, item?: CatalogItem | null): void {
    super.setEntity(entity, item);
    this.scale = item?.scale || 1;
    entity?.transform().setScale(this.scale);
  }

  setEnabled(enabled: boolean): void {
    if (enabled === this.listeners.isEnabled()) return;
    this.listeners.setEnabled(enabled);
    this.gestures.setEnabled(enabled);
    setVisible(this.preview, false);
  }

  reset(): void {
    const transform = this.preview?.transform().getMutableState().transform;
    transform?.quaternion.identity();
    transform?.scale.setScalar(this.scale);
  }

  /** Shrinks an object that would reach beyond the sides of the view. */
  private fitWidth({ position, scale }: Transform, bounds: Box3, camera: Camera): void {
    if (bounds.isEmpty()) return;
    const depth = camera.getPosition(toCamera).sub(position).dot(camera.getForward(new Vector3()).negate());
    const viewWidth = (2 * depth) / (camera.getProjectionMatrix().elements[0] ?? 1);
    const offCenter = Math.abs(camera.project(position.clone()).x);
    const share = FILLED_SHARE * Math.max(MIN_SHARE, 1 - offCenter);
    const fitting = (share * viewWidth) / (bounds.max.x - bounds.min.x);
    scale.setScalar(Math.min(scale.x, this.scaleRange.clamp(fitting)));
  }

  private readonly movePreview = ({ getRay, getCamera }: PointerPayload): void => {
    const { preview } = this;
    if (!preview) return;
    const ray = getRay();
    this.raycaster.castWithRay(
      ray,
      (hits) => {
        const { position, quaternion } = preview.transform().getMutableState().transform;
        const hit = hits.find((candidate) => candidate.getHitObjectID() !== preview.id());
        this.touchedID = hit && !isPlace(hit) ? hit.getHitObjectID() : null;
        if (!hit || isTooFar(hit.getHitPosition(position), ray.origin)) {
          // The collision mesh may lack what the user sees there, such as a fence.
          const height = AtmosphericsManager.GetGroundHeight(this.api.scene) ?? FLOOR_HEIGHT;
          const distance = ray.distanceToPlane(new Plane(UP, -height)) ?? FALLBACK_DISTANCE;
          ray.at(Math.min(distance, FALLBACK_DISTANCE), position);
        }
        getCamera().getPosition(toCamera).sub(position);
        rotateBy(AxisEnum.up, Math.atan2(toCamera.x, toCamera.z), quaternion);
      },
      RaycastParams.All,
    );
  };

  /** Other objects may stay in front: the user has placed them there. */
  private readonly castObstacles = (ray: Ray): GenericCasterHit[] => {
    let obstacles: GenericCasterHit[] = [];
    this.raycaster.castWithRay(
      ray,
      (hits) => {
        obstacles = hits.filter((hit) => isPlace(hit) || hit.getHitObjectID() === this.touchedID);
      },
      this.touchedID === null ? RaycastParams.PhysicsGeometry : RaycastParams.All,
    );
    return obstacles;
  };
}
