import { Matrix4 } from 'three';
import { HardwareInputs } from '../input/inputs';
import { log } from '../logging/log';
import type { Camera } from '../render/Camera';
import { CameraComponent } from '../render/CameraComponent';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import type { ActorNumber } from '../scene/types';
import { RoomActions } from '../simulation/actions';
import type { LocalLayerSimulator } from '../simulation/LocalLayerSimulator';
import { nonNull } from '../utils/nonNull';
import type { NimbrelAPI } from './NimbrelAPI';
import type { TrackingListener } from './PlatformContext';

/**
 * Manages this participant's two entities: the device's coordinate system, which places its children in the shared
 * map, and a camera that follows the view.
 */
export class SpecialEntityManager {
  private api: NimbrelAPI | null = null;
  private coordinateSystem: Entity | null = null;
  private camera: Entity | null = null;
  private readonly matrix = new Matrix4();
  private readonly transform = new Transform();

  /** `present` lists the other participants in the room. Entities left by departed ones are removed. */
  mount(
    api: NimbrelAPI,
    scene: Scene,
    simulator?: Pick<LocalLayerSimulator, 'on'> | null,
    present?: ReadonlySet<ActorNumber> | null,
  ): void {
    this.api = api;
    if (present) removeOrphanedCoordinateSystems(scene, present);

    const name = api.ar.localCoordinateSystem();
    this.coordinateSystem = scene
      ._createLocalCoordinateSystem(name)
      .attachSynced(new TransformComponent({ coordinateSystem: name }));
    api.ar.onTrackingUpdated(this.handleTrackingUpdate);

    this.camera = scene
      ._createMainCamera('Local Camera')
      .attach(new TransformComponent({ parent: this.coordinateSystem.id() }))
      .attach(new CameraComponent());
    api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, this.handleViewportUpdate);
    const { coordinateSystem } = this;
    simulator?.on(RoomActions.ACTOR_LEFT, (_scene, _constants, _info, actor) =>
      removeDepartedActorEntities(scene, actor, coordinateSystem),
    );
  }

  unmount(): void {
    this.api?.inputEmitter.remove(HardwareInputs.VIEWPORT_UPDATED, this.handleViewportUpdate);
    this.api?.ar.removeTrackingUpdated(this.handleTrackingUpdate);
  }

  private readonly handleTrackingUpdate: TrackingListener = (from, to, transform) => {
    const { ar } = nonNull(this.api);
    if (from !== ar.globalCoordinateSystem() || to !== ar.localCoordinateSystem()) return;
    this.transform.setMatrix(transform.getMatrix(this.matrix).invert());
    nonNull(this.coordinateSystem).transform().setTransform(this.transform);
  };

  private readonly handleViewportUpdate = (camera: Camera): void => {
    nonNull(this.camera).transform().setTransform(camera.getTransform(this.transform));
  };
}

function removeDepartedActorEntities(scene: Scene, actor: ActorNumber, ownCoordinateSystem: Entity): void {
  // After a reconnect this device has a new actor number and keeps its entities.
  if (actor === scene._actorNumber) return;
  scene.forEachWithComponent(CameraComponent, (entity) => {
    if (entity.owner() === actor) entity.removeHere();
  });
  scene.forEachWithComponent(TransformComponent, (entity, transform) => {
    // After several reconnects, its recorded owner can be a number that another device has had since.
    if (entity === ownCoordinateSystem) return;
    if (transform.state().coordinateSystem && entity.owner() === actor) entity.removeHere();
  });
}

/** Removes the coordinate systems of departed participants unless they are still referenced. */
function removeOrphanedCoordinateSystems(scene: Scene, present: ReadonlySet<ActorNumber>): void {
  const found = new Set<Entity>();
  const referenced = new Set<Entity>();
  scene.forEachWithComponent(TransformComponent, (entity, transform) => {
    const id = scene.getEntityIDForCoordinateSystem(transform.state().coordinateSystem);
    const coordinateSystem = scene.tryGetEntityByID(id);
    if (!coordinateSystem) return;
    found.add(coordinateSystem);
    if (coordinateSystem !== entity) referenced.add(coordinateSystem);
  });
  for (const entity of found) {
    const owner = entity.owner();
    if (referenced.has(entity) || (owner !== null && present.has(owner))) continue;
    log.info(`Deleting unreferenced '${entity.name()}' entity`);
    entity.removeHere();
  }
}
