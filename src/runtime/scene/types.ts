/** Unsigned, 32 bits. 0 means no entity. */
export type EntityID = number;

/** The number of a device in its room. */
export type ActorNumber = number;

export const PersistenceType = {
  /** Local to this device. */
  None: 0,
  /** Belongs to the presence of its owner. */
  Actor: 1,
  /** A part of the scene, always stored. */
  Scene: 2,
} as const;
export type PersistenceType = (typeof PersistenceType)[keyof typeof PersistenceType];

/** The bits of a component's flags. */
export const ComponentFilterMasks = {
  /** Written with its entity. */
  Persisted: 1,
  /** Sent to the room when it changes. */
  Synchronized: 2,
} as const;

/** What this device did to a component in the current frame, as opposed to what it applied from a peer. */
export const LocalChanges = {
  Changed: 1,
  Attached: 2,
  /** The device owned the entity at the time; it may have lost it since. */
  AsOwner: 4,
} as const;

export const SpecialCoordinateSystems = {
  /** The scene's own frame. */
  Scene: 'SCENE',
  /** The global frame where no AR session gives one. */
  Map: 'MAP',
} as const;

export interface EntityOptions {
  name?: string | null;
  persistence?: PersistenceType;
}
