import {
  Component,
  type ComponentClass,
  getOrCreateTagComponentClass,
  registryInstance,
  Vector3,
} from '#/runtime';

/** @public */
export const LaunchableComponent = getOrCreateTagComponentClass('Launchable');
/** @public */
export const StickableComponent = getOrCreateTagComponentClass('Stickable');
export const StickyComponent = getOrCreateTagComponentClass('BriskoSticky');
export const BallComponent = getOrCreateTagComponentClass('BriskoBall');
export const BallVisualComponent = getOrCreateTagComponentClass('BriskoBallVisual');
export const CollectableComponent = getOrCreateTagComponentClass('BriskoCollectable');
export const KillableSurfaceComponent = getOrCreateTagComponentClass('BriskoKillableSurface');
export const KillOnLaunchComponent = getOrCreateTagComponentClass('BriskoKillOnLaunch');
export const OuterSurfaceComponent = getOrCreateTagComponentClass('BriskoOuterSurface');
export const InnerSurfaceComponent = getOrCreateTagComponentClass('BriskoInnerSurface');
export const BallLocationComponent = getOrCreateTagComponentClass('BriskoBallLocation');
/** @public */
export const EditProxyRootComponent = BallLocationComponent;
/** Stored scenes hold this spelling. */
export const PublishedGameComponent = getOrCreateTagComponentClass('BrsikoPublishedGame');

/** Orbits a parentless entity around the level's axis, in radians per second. */
export class SpinnableComponent extends Component<{ speed: number }> {
  static readonly className = 'BriskoSpinnableComponent';
}

export interface PhysicsState {
  /** In level heights per second, upward positive. */
  velocity: number;
  /** The lowest velocity of a fall: a negative number. */
  terminalVelocity: number;
  gravityFactor: number;
}

/** Moves its entity vertically under gravity. */
export class PhysicsComponent extends Component<PhysicsState> {
  static readonly className = 'BriskoPhysicsComponent';
}

export class SurfaceColliderComponent extends Component<{ thickness: number }> {
  static readonly className = 'BriskoSurfaceColliderComponent';
}

export class SphereColliderComponent extends Component<{ radius: number }> {
  static readonly className = 'BriskoSphereColliderComponent';
}

/** With the style "absolute" the wave is the entity's position; with any other it is its velocity. */
export class ShakeableComponent extends Component<{ amount: Vector3; frequency: number; style: string }> {
  static readonly className = 'BriskoShakeableComponent';
}

/** Turn rates about the entity's own right, up and forward axes, in radians per second. */
export class RotatableComponent extends Component<{ amount: Vector3 }> {
  static readonly className = 'BriskoRotatableComponent';
}

/** Returns its entity to the pool after some seconds. */
export class KillComponent extends Component<{ timeUntilRemoval: number }> {
  static readonly className = 'BriskoKillComponent';
}

export class ScorableComponent extends Component<{ pointValue: number }> {
  static readonly className = 'BriskoScorableComponent';
}

/** `value` is the coin's tier. */
export class CoinComponent extends Component<{ value: number }> {
  static readonly className = 'BriskoCoinComponent';
}

/** Registers a class that is stored field by field, in the order of `fields`. */
function register<State extends object>(
  type: { readonly className: string } & (new (state: State) => Component<State>),
  fields: Record<keyof State, 'number' | 'string' | 'vector'>,
): ComponentClass {
  const entries = Object.entries(fields);
  registryInstance.register(
    type,
    (serializer, component) => {
      for (const [key, kind] of entries) {
        const value = Reflect.get(component.state(), key) as never;
        if (kind === 'number') serializer.serializeNumber(key, value);
        else if (kind === 'string') serializer.serializeString(key, value);
        else serializer.serializeNonPrimitive(key, value);
      }
    },
    (deserializer) => {
      const state: Record<string, unknown> = {};
      for (const [key, kind] of entries) {
        if (kind === 'number') state[key] = deserializer.deserializeNumber(key);
        else if (kind === 'string') state[key] = deserializer.deserializeString(key);
        else state[key] = deserializer.deserializeNonPrimitive(key, Vector3);
      }
      return new type(state as State);
    },
  );
  return type;
}

/** The game's state components. Like its tags, they are registered when this module loads. */
export const BALL_GAME_COMPONENTS: readonly ComponentClass[] = [
  register(SpinnableComponent, { speed: 'number' }),
  register(PhysicsComponent, { velocity: 'number', terminalVelocity: 'number', gravityFactor: 'number' }),
  register(SurfaceColliderComponent, { thickness: 'number' }),
  register(SphereColliderComponent, { radius: 'number' }),
  register(ShakeableComponent, { amount: 'vector', frequency: 'number', style: 'string' }),
  register(RotatableComponent, { amount: 'vector' }),
  register(KillComponent, { timeUntilRemoval: 'number' }),
  register(ScorableComponent, { pointValue: 'number' }),
  register(CoinComponent, { value: 'number' }),
];
