import { Camera, Ray, Vector2 } from '#/runtime';
import type { PointerMovePayload, PointerPayload, PointerUpPayload } from '../types';

/** A pointer at the center of the screen. */
export function createMockPointerDownArgs(): PointerPayload {
  return { x: 0, y: 0, getCamera: () => new Camera(), getRay: () => new Ray() };
}

export function createMockPointerMoveArgs(): PointerMovePayload {
  return { ...createMockPointerDownArgs(), delta: new Vector2(), velocity: new Vector2() };
}

export function createMockPointerUpArgs(): PointerUpPayload {
  return { ...createMockPointerDownArgs(), origin: new Vector2(), delta: new Vector2() };
}
