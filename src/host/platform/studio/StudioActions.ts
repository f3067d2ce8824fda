import { type EntityID, makeAction, type PersistenceType, type Quaternion, type Vector3 } from '#/runtime';

interface OfEntity {
  id: EntityID;
}

interface OfInstance {
  /** The entity id. */
  eid: EntityID;
  /** The slot of the instance. */
  iid: number;
}

interface OfComponent extends OfEntity {
  componentClassName: string;
}

/** The actions that the desktop scene editor sends to every device in the room. */
export interface StudioPayloads {
  CREATE_ENTITY: { entityName: string; persistence: PersistenceType; allocatedEntityID: EntityID };
  DELETE_ENTITY: OfEntity;
  SET_ENTITY_POSITION: OfEntity & { position: Vector3 };
  SET_ENTITY_SCALE: OfEntity & { scale: Vector3 };
  SET_ENTITY_QUATERNION: OfEntity & { quaternion: Quaternion };
  /** To a coordinate system. */
  SET_ENTITY_PARENT: OfEntity & { parent: string };
  CREATE_INSTANCE: { eid: EntityID };
  DELETE_INSTANCE: OfInstance;
  SET_INSTANCE_POSITION: OfInstance & { position: Vector3 };
  SET_INSTANCE_SCALE: OfInstance & { scale: Vector3 };
  SET_INSTANCE_QUATERNION: OfInstance & { quaternion: Quaternion };
  SET_INSTANCE_UNIFORM: OfInstance & { uniKey: string; newValue: unknown };
  SET_ENTITY_TRANSFORM: OfEntity & {
    transform?: { position: Vector3; scale: Vector3; quaternion: Quaternion };
    /** A coordinate system. */
    anchor?: string;
  };
  DETACH_ENTITY_COMPONENT: OfComponent;
  ATTACH_ENTITY_COMPONENT: OfComponent;
  SET_STATEFUL_COMPONENT: OfComponent & { state: object };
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
