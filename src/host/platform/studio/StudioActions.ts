import { type EntityID, makeAction, type PersistenceType, type Quaternion, type Vector3 } from '#/runtime';

interface EntityRef {
  id: EntityID;
}

interface InstanceRef {
  /** The entity id. */
  eid: EntityID;
  /** The slot of the instance. */
  iid: number;
}

interface ComponentRef extends EntityRef {
  componentClassName: string;
}

/** The actions that the desktop scene editor sends to every device in the room. */
export interface StudioPayloads {
  CREATE_ENTITY: { entityName: string; persistence: PersistenceType; allocatedEntityID: EntityID };
  DELETE_ENTITY: EntityRef;
  SET_ENTITY_POSITION: EntityRef & { position: Vector3 };
  SET_ENTITY_SCALE: EntityRef & { scale: Vector3 };
  SET_ENTITY_QUATERNION: EntityRef & { quaternion: Quaternion };
  /** `parent` is the name of a coordinate system. */
  SET_ENTITY_PARENT: EntityRef & { parent: string };
  CREATE_INSTANCE: { eid: EntityID };
  DELETE_INSTANCE: InstanceRef;
  SET_INSTANCE_POSITION: InstanceRef & { position: Vector3 };
  SET_INSTANCE_SCALE: InstanceRef & { scale: Vector3 };
  SET_INSTANCE_QUATERNION: InstanceRef & { quaternion: Quaternion };
  SET_INSTANCE_UNIFORM: InstanceRef & { uniKey: string; newValue: unknown };
  SET_ENTITY_TRANSFORM: EntityRef & {
    transform?: { position: Vector3; scale: Vector3; quaternion: Quaternion };
    /** A coordinate system. */
    anchor?: string;
  };
  DETACH_ENTITY_COMPONENT: ComponentRef;
  ATTACH_ENTITY_COMPONENT: ComponentRef;
  SET_STATEFUL_COMPONENT: ComponentRef & { state: object };
}

export type StudioAction = keyof StudioPayloads;

export const StudioActions: { readonly [Action in StudioAction]: Action } = {
  CREATE_ENTITY: makeAction('CREATE_ENTITY'),
  DELETE_ENTITY: makeAction('DELETE_ENTITY'),
  SET_ENTITY_POSITION: makeAction('SET_ENTITY_POSITION'),
  SET_ENTITY_SCALE: makeAction('SET_ENTITY_SCALE'),
  SET_ENTITY_QUATERNION: makeAction('SET_ENTITY_QUATERNION'),
  SET_ENTITY_PARENT: makeAction('SET_ENTITY_PARENT'),
  CREATE_INSTANCE: makeAction('CREATE_INSTANCE'),
  DELETE_INSTANCE: makeAction('DELETE_INSTANCE'),
  SET_INSTANCE_POSITION: makeAction('SET_INSTANCE_POSITION'),
  SET_INSTANCE_SCALE: makeAction('SET_INSTANCE_SCALE'),
  SET_INSTANCE_QUATERNION: makeAction('SET_INSTANCE_QUATERNION'),
  SET_INSTANCE_UNIFORM: makeAction('SET_INSTANCE_UNIFORM'),
  SET_ENTITY_TRANSFORM: makeAction('SET_ENTITY_TRANSFORM'),
  DETACH_ENTITY_COMPONENT: makeAction('DETACH_ENTITY_COMPONENT'),
  ATTACH_ENTITY_COMPONENT: makeAction('ATTACH_ENTITY_COMPONENT'),
  SET_STATEFUL_COMPONENT: makeAction('SET_STATEFUL_COMPONENT'),
};
