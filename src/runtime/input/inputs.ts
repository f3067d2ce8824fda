import type { Camera } from '../render/Camera';

/** The name of an input event. Inputs are compared by name. */
export type Input = string;

/** Maps input names to their payloads. Higher layers add their inputs by declaration merging. */
export interface InputPayloads {
  LIFECYCLE_PRE_UPDATE: LifecyclePayload;
  LIFECYCLE_FIXED_UPDATE: LifecyclePayload;
  LIFECYCLE_UPDATE: LifecyclePayload;
  LIFECYCLE_POST_UPDATE: LifecyclePayload;
  LIFECYCLE_UI_UPDATE: LifecyclePayload;
  VIEWPORT_UPDATED: Camera;
}

/** The payload of an input; `Undeclared` for the names of a private emitter. */
export type PayloadOf<I extends Input, Undeclared = unknown> = I extends keyof InputPayloads
  ? InputPayloads[I]
  : Undeclared;

/** A payload as an argument list: optional where the payload may be undefined. */
export type PayloadArgs<Payload> = undefined extends Payload ? [payload?: Payload] : [payload: Payload];

export function makeInput<Name extends string>(name: Name): Name {
  return name;
}

/** Creates inputs named by a common prefix plus their key. */
function makeInputs<const Prefix extends string, const Key extends string>(
  prefix: Prefix,
  keys: readonly Key[],
) {
  return Object.fromEntries(keys.map((key) => [key, makeInput(prefix + key)])) as {
    readonly [K in Key]: `${Prefix}${K}`;
  };
}

/** Payload of the lifecycle inputs. The object is reused: copy what you keep. */
export interface LifecyclePayload {
  /** In seconds. */
  deltaTime: number;
}

/** The steps of a frame: PRE_UPDATE, FIXED_UPDATE any number of times, UPDATE, POST_UPDATE, UI_UPDATE. */
export const LifecycleInputs = makeInputs('LIFECYCLE_', [
  'INITIALIZE',
  'PRE_UPDATE',
  'UPDATE',
  'FIXED_UPDATE',
  'POST_UPDATE',
  'UI_UPDATE',
]);

export const ARInputs = makeInputs('', [
  'ANCHOR_DETECTED',
  'ANCHOR_UPDATED',
  'ANCHOR_REMOVED',
  'TRACKING_STATE_CHANGED',
  'SESSION_INTERRUPTED',
  'SESSION_RESUMED',
  'SESSION_FAILED',
]);

/** VIEWPORT_UPDATED carries the view's `Camera`. */
export const HardwareInputs = {
  TRACKING_UPDATED: 'PLATFORM_TRACKING_UPDATED',
  ...makeInputs('', ['VIEWPORT_UPDATED', 'CANVAS_UPDATED']),
} as const;

export const NativeEventInputs = makeInputs('', [
  'POINTER_DOWN',
  'POINTER_MOVE',
  'POINTER_UP',
  'MULTI_POINTER_DOWN',
  'MULTI_POINTER_UP',
  'KEY_DOWN',
  'KEY_UP',
]);

export const WebEventInputs = makeInputs('WEB_', [
  'MOUSE_DOWN',
  'MOUSE_MOVE',
  'MOUSE_UP',
  'MOUSE_OUT',
  'MOUSE_WHEEL',
  'MOUSE_ENTER',
  'TOUCH_START',
  'TOUCH_END',
  'TOUCH_MOVE',
]);

export const VREventInputs = makeInputs('', ['VR_ENTER', 'VR_EXIT', 'CONTROLLERS_UPDATE']);
