import { log } from '#/runtime';

export interface Point {
  x: number;
  y: number;
  z: number;
}

/** A clip as the space's `trailerPath` stores it. Entry i of both arrays is keyframe i. */
export interface StoredClip {
  positions: readonly Point[];
  targets: readonly Point[];
}

const isPoint = (point: Partial<Point> | null): boolean =>
  [point?.x, point?.y, point?.z].every(Number.isFinite);

const isPointList = (list: unknown): list is Point[] => Array.isArray(list) && list.every(isPoint);

function isPlayable(clip: Partial<Record<keyof StoredClip, unknown>> | null): clip is StoredClip {
  const { positions, targets } = clip ?? {};
  return (
    isPointList(positions) &&
    isPointList(targets) &&
    positions.length >= 2 &&
    positions.length === targets.length
  );
}

/** Returns null if the space has no trailer or invalid JSON, and skips malformed clips. */
export function parseTrailerRecord(json: string | null): StoredClip[] | null {
  try {
    const record: unknown = json && JSON.parse(json);
    return Array.isArray(record) ? record.filter(isPlayable) : null;
  } catch (error) {
    log.warn('Malformed space trailer', error);
    return null;
  }
}

/** Leaves out the clips that have fewer than two keyframes. */
export function stringifyTrailerRecord(clips: readonly StoredClip[]): string {
  return JSON.stringify(clips.filter(isPlayable), ['positions', 'targets', 'x', 'y', 'z']);
}
