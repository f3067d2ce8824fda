import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { Constants } from './Constants';

export function makeAction<Name extends string>(name: Name): Name {
  return name;
}

export const RoomActions = {
  /** Emitted by the room's master. The payload is the actor number. */
  ACTOR_JOINED: makeAction('ACTOR_JOINED'),
  ACTOR_LEFT: makeAction('ACTOR_LEFT'),
  RESET_ROOM: makeAction('RESET_ROOM'),
};

export const LifecycleActions = {
  SIM_UPDATE: makeAction('LIFECYCLE_ACTION_SIM_UPDATE'),
};

/** Maps action names to their payloads. Higher layers add their actions by declaration merging. */
export interface ActionPayloads {
  ACTOR_JOINED: ActorNumber;
  ACTOR_LEFT: ActorNumber;
}

/** The payload of an action; `Undeclared` if the name is not in `ActionPayloads`. */
export type ActionPayloadOf<A extends string, Undeclared = unknown> = A extends keyof ActionPayloads
  ? ActionPayloads[A]
  : Undeclared;

export interface ActionInfo {
  /** True if the action runs on this device only. */
  predicted: boolean;
  /** The device that emitted it. */
  from: ActorNumber;
}

export type ActionHandler<Payload = unknown> = (
  scene: Scene,
  constants: Constants,
  info: ActionInfo,
  payload: Payload,
) => void;
