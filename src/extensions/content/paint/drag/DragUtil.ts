import { Box2, type Camera, Vector2 } from '#/runtime';

export const DragStates = {
  Started: 'Started',
  Moved: 'Moved',
  Success: 'Success',
  Canceled: 'Canceled',
  Ended: 'Ended',
} as const;
export type DragState = keyof typeof DragStates;

/** In normalized screen coordinates. The vectors are the manager's own: copy what you keep. */
export interface DragReport {
  state: DragState;
  /** Seconds since the press. */
  duration: number;
  origin: Vector2;
  position: Vector2;
  displacement: Vector2;
  velocity: Vector2;
  /** The displacement over the last `runningVelocityPeriod` samples. */
  runningVelocity: Vector2;
  /** The camera at the press. */
  camera: Camera;
}

export interface DragConfig {
  runningVelocityPeriod: number;
  /** Where a drag may begin. */
  entryDomain: Box2;
  /** Where it must end to succeed. */
  exitDomain: Box2;
}

export interface DragGesture {
  config: DragConfig;
  callback: (report: DragReport) => void;
  enabled: boolean;
}

function createScreenDomain(left: number, bottom: number, right: number, top: number): Box2 {
  if (left > right) throw new Error('left > right');
  if (bottom > top) throw new Error('bottom > top');
  return new Box2(new Vector2(left, bottom), new Vector2(right, top));
}

const fullScreenDomain = (): Box2 => createScreenDomain(-1, -1, 1, 1);

/** Builds the screen domains, configurations and gestures of a `DragGestureManager`. */
export const DragUtil = {
  fullScreenDomain,
  createScreenDomain,
  createConfig: (
    runningVelocityPeriod = 1,
    entryDomain = fullScreenDomain(),
    exitDomain = fullScreenDomain(),
  ): DragConfig => ({ runningVelocityPeriod, entryDomain, exitDomain }),
  createGesture: (config: DragConfig, callback: DragGesture['callback'], enabled = true): DragGesture => ({
    config,
    callback,
    enabled,
  }),
};
