import {
  type Component,
  type EntityID,
  InstancedGeometryComponent,
  type LocalLayerSimulator,
  type Scene,
  Transform,
  TransformComponent,
} from '#/runtime';
import { type StudioAction, StudioActions, type StudioPayloads } from './StudioActions';
import { type StudioComponent, StudioComponentLookup } from './StudioComponentRegistry';

type Handler<Action extends StudioAction> = (
  scene: Scene,
  payload: StudioPayloads[Action],
  extra: readonly StudioComponent[],
) => void;

// Actions also come from peers. One with an unknown entity, component, instance or class is ignored.

const transformOf = (scene: Scene, id: EntityID) => scene.tryGetEntityByID(id)?.tryGet(TransformComponent);

const geometryOf = (scene: Scene, id: EntityID) =>
  scene.tryGetEntityByID(id)?.tryGet(InstancedGeometryComponent);

function instanceOf(scene: Scene, { eid, iid }: { eid: EntityID; iid: number }) {
  const geometry = geometryOf(scene, eid);
  if (!geometry) return null;
  const { transforms, unusedIDs } = geometry.state();
  return transforms[iid] && !unusedIDs.includes(iid) ? geometry.getMutableInstance(iid) : null;
}

function componentOf(
  scene: Scene,
  { id, componentClassName }: { id: EntityID; componentClassName: string },
  extra: readonly StudioComponent[],
): Component | null | undefined {
  const ctor = StudioComponentLookup.getComponent(extra, componentClassName);
  return ctor && scene.tryGetEntityByID(id)?.tryGet(ctor);
}

/** Peers may not create pinned entities. */
const isPinned = (id: EntityID) => id >>> 31 === 1;

const HANDLERS: { [Action in StudioAction]: Handler<Action> } = {
  CREATE_ENTITY(scene, { entityName, persistence, allocatedEntityID: id }) {
    if (!id || isPinned(id) || scene.tryGetEntityByID(id)) return;
    scene.createEntityWithID(id, { name: entityName, persistence });
  },
  DELETE_ENTITY(scene, { id }) {
    scene.tryRemoveEntityByID(id, false);
  },

  ATTACH_ENTITY_COMPONENT(scene, { id, componentClassName }, extra) {
    const entity = scene.tryGetEntityByID(id);
    const ctor = StudioComponentLookup.getComponent(extra, componentClassName);
    if (!entity || !ctor || entity.has(ctor)) return;
    const component = new ctor();
    entity.attach(component);
    component.setDirty();
  },
  DETACH_ENTITY_COMPONENT(scene, payload, extra) {
    componentOf(scene, payload, extra)?.tryDetach();
  },
  SET_STATEFUL_COMPONENT(scene, payload, extra) {
    const component = componentOf(scene, payload, extra);
    if (component) Object.assign(component.getMutableState(), payload.state);
  },

  CREATE_INSTANCE(scene, { eid }) {
    geometryOf(scene, eid)?.addInstance({ transform: new Transform(), uniforms: {} });
  },
  DELETE_INSTANCE(scene, payload) {
    if (instanceOf(scene, payload)) geometryOf(scene, payload.eid)?.removeInstance(payload.iid);
  },
  SET_INSTANCE_POSITION(scene, payload) {
    instanceOf(scene, payload)?.transform.position.copy(payload.position);
  },
  SET_INSTANCE_SCALE(scene, payload) {
    instanceOf(scene, payload)?.transform.scale.copy(payload.scale);
  },
  SET_INSTANCE_QUATERNION(scene, payload) {
    instanceOf(scene, payload)?.transform.quaternion.copy(payload.quaternion);
  },
  SET_INSTANCE_UNIFORM(scene, payload) {
    const instance = instanceOf(scene, payload);
    if (instance) instance.uniforms[payload.uniKey] = payload.newValue;
  },

  SET_ENTITY_POSITION(scene, { id, position }) {
    transformOf(scene, id)?.getMutableState().transform.position.copy(position);
  },
  SET_ENTITY_SCALE(scene, { id, scale }) {
    transformOf(scene, id)?.setScale(scale);
  },
  SET_ENTITY_QUATERNION(scene, { id, quaternion }) {
    transformOf(scene, id)?.setOrientation(quaternion);
  },
  SET_ENTITY_PARENT(scene, { id, parent }) {
    transformOf(scene, id)?.setParentToCoordinateSystem(parent);
  },
  SET_ENTITY_TRANSFORM(scene, { id, transform, anchor }) {
    const component = transformOf(scene, id);
    if (!component) return;
    if (transform) component.getMutableState().transform.copy(transform);
    if (anchor) component.setParentToCoordinateSystem(anchor);
  },
};

/** Registers the handlers that apply the scene editor's actions to a simulator's scene. */
export function registerStudioActionHandlers(
  simulator: Pick<LocalLayerSimulator, 'on'>,
  extra: readonly StudioComponent[],
): void {
  for (const action of Object.values(StudioActions)) {
    const handle = HANDLERS[action] as Handler<StudioAction>;
    simulator.on(action, (scene, _constants, _info, payload: StudioPayloads[StudioAction]) =>
      handle(scene, payload, extra),
    );
  }
}
