/** Unsigned, 32 bits. 0 means no entity. */
export type EntityID = number;

/** Identifies a device within its room. */
export type ActorNumber = number;

export const PersistenceType = {
  /** Local to this device. */
  None: 0,
  /** Belongs to the presence of its owner. */
  Actor: 1,
  /** Part of the scene; always stored. */
  Scene: 2,
} as const;
export type PersistenceType = (typeof PersistenceType)[keyof typeof PersistenceType];

/** The bits of a component's flags. */
export const ComponentFilterMasks = {
  /** Serialized with its entity. */
  Persisted: 1,
  /** Sent to the room when it changes. */
  Synchronized: 2,
} as const;

/** Flags for the local changes to a component in the current frame, as opposed to those applied from a peer. */
export const LocalChanges = {
  Changed: 1,
  Attached: 2,
  /** This device owned the entity at the time of the change; it may have lost ownership since. */
  AsOwner: 4,
} as const;

export const SpecialCoordinateSystems = {
  /** The scene's root coordinate system. */
  Scene: 'SCENE',
  /** The global coordinate system when no AR session provides one. */
  Map: 'MAP',
} as const;

export interface EntityOptions {
  name?: string | null;
  persistence?: PersistenceType;
}
