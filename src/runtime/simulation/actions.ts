import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { Constants } from './Constants';

export function makeAction<Name extends string>(name: Name): Name {
  return name;
}

export const RoomActions = {
  /** Another participant came; the payload is its actor number. Only the room's master tells. */
  ACTOR_JOINED: makeAction('ACTOR_JOINED'),
  ACTOR_LEFT: makeAction('ACTOR_LEFT'),
  RESET_ROOM: makeAction('RESET_ROOM'),
};

export const LifecycleActions = {
  SIM_UPDATE: makeAction('LIFECYCLE_ACTION_SIM_UPDATE'),
};

export interface ActionInfo {
  /** The action stays on this device. */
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
