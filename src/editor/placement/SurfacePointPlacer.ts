import type { GenericCasterHit } from '#/host/casting/GenericCasterHit';
import { GenericCasterRaycastTypes, RaycastParams } from '#/host/casting/RaycastParams';
import { AxisEnum, rotateBy } from '#/host/manipulation/rotations';
import type { PointerPayload } from '#/host/types';
import {
  type Entity,
  type EntityID,
  MouseCodes,
  NativeEventInputs,
  type Range,
  type Ray,
  raycastPlane,
  Vector3,
} from '#/runtime';
import type { ExtensionAPI } from '../contract/ExtensionAPI';
import { DragSelectInputProcessor } from '../gestures/DragSelectInputProcessor';
import { setVisible } from '../setVisible';
import { bringIntoView } from './bringIntoView';
import type { CatalogItem, PlaceCallback } from './cloneAndPlaceEntity';
import { PreviewPlacer } from './PreviewPlacer';

const UP = new Vector3(0, 1, 0);
/** The floor that is assumed where the pointer misses the mesh. */
const FLOOR = new Vector3(0, -1.5, 0);
/** How far along its ray a pointer above the horizon places, in metres. */
const FALLBACK_DISTANCE = 3;

const toCamera = new Vector3();

const isPlace = (hit: GenericCasterHit) => hit.getHitType() === GenericCasterRaycastTypes.PhysicsCast;

/** Places objects in the remote view: a tap puts a copy of the preview on the surface, in full view of the camera. */
export class SurfacePointPlacer extends PreviewPlacer {
  private readonly gestures: DragSelectInputProcessor;
  /** The object that the pointer went down on, if it was not the place itself. */
  private touchedID: EntityID | null = null;

  constructor(
    { inputEmitter, viewUtils }: Pick<ExtensionAPI, 'inputEmitter' | 'viewUtils'>,
    preview: Entity | null,
    _scaleRange: Range,
    private readonly raycaster: ExtensionAPI['raycaster'],
    onPlace?: PlaceCallback | null,
  ) {
    super(inputEmitter, preview, onPlace);
    this.listeners.registerListener(NativeEventInputs.POINTER_DOWN, this.movePreview);
    this.gestures = new DragSelectInputProcessor(inputEmitter, {
      touchCount: 1,
      mouseButton: MouseCodes.PRIMARY,
    });
    this.gestures.onPointerSelect(({ maxPointers, getCamera }) => {
      if (maxPointers === 1 && this.preview) {
        const { transform } = this.preview.transform().getMutableState();
        const eye = getCamera().getPosition(new Vector3());
        bringIntoView(transform, viewUtils.getBounds(this.preview.id()), eye, this.castObstacles);
        this.place();
      }
      this.reset();
    });
    this.gestures.onPointerDragEnd(() => this.reset());
  }

  override setEntity(entity: Entity | null, item?: CatalogItem | null): void {
    super.setEntity(entity, item);
    entity?.transform().setScale(item?.scale || 1);
  }

  setEnabled(enabled: boolean): void {
    if (enabled === this.listeners.isEnabled()) return;
    this.listeners.setEnabled(enabled);
    this.gestures.setEnabled(enabled);
    setVisible(this.preview, false);
  }

  reset(): void {
    this.preview?.transform().getMutableState().transform.quaternion.identity();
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
        if (hit) hit.getHitPosition(position);
        else raycastPlane(ray, FLOOR, UP, ray.at(FALLBACK_DISTANCE, position));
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
