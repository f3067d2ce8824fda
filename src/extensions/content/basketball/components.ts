import { type ActorNumber, Component, getOrCreateTagComponentClass } from '#/runtime';
import { CannonComponent, CannonWorldComponent, KineticComponent } from '../physics';
import { TagNames } from './constants';

export interface PlayerState {
  isPlacingHoop: boolean;
  isPlaying: boolean;
  score: number;
  name: string;
  /** The owner's wall clock at its last heartbeat, in milliseconds. The spelling is the stored key. */
  heartbeart: number;
}

export const NEW_PLAYER: Readonly<PlayerState> = {
  isPlacingHoop: false,
  isPlaying: false,
  score: 0,
  name: 'test',
  heartbeart: -1,
};

/** One device's entry in the player list. */
export class BasketballPlayerComponent extends Component<PlayerState> {
  static readonly className = 'BasketballPlayerComponent';

  constructor(state: PlayerState = { ...NEW_PLAYER }) {
    super(state);
  }
}

/** Marks a ball. `owner` is set once its device has opened the game. */
export class BasketballComponent extends Component<{ owner?: ActorNumber }> {
  static readonly className = 'BasketballComponent';

  constructor(state: { owner?: ActorNumber } = {}) {
    super(state);
  }
}

export const HoopTag = getOrCreateTagComponentClass(TagNames.hoop);
export const GroundTag = getOrCreateTagComponentClass(TagNames.ground);
export const TriggerTag = getOrCreateTagComponentClass(TagNames.trigger);
export const HoopCollisionTag = getOrCreateTagComponentClass(TagNames.hoopCollision);

export const BASKETBALL_COMPONENTS = [
  BasketballPlayerComponent,
  BasketballComponent,
  HoopTag,
  GroundTag,
  TriggerTag,
  HoopCollisionTag,
  CannonComponent,
  CannonWorldComponent,
  KineticComponent,
];
