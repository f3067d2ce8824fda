import type { Vector2 } from '#/runtime';

interface Size {
  width: number;
  height: number;
}

/** Converts a window position to -1 to 1, y up. */
export function toScreenPoint(pageX: number, pageY: number, { width, height }: Size, out: Vector2): Vector2 {
  return out.set((pageX / width) * 2 - 1, 1 - (pageY / height) * 2);
}
