import { Vector3 } from '#/runtime';

export interface ColorUniforms {
  primaryColor: Vector3;
  /** Travels with every stroke, but is not a displayable colour, and the web renderer does not use it. */
  edgeColor: Vector3;
}

type Triple = [number, number, number];

const colors = (primary: Triple, edge: Triple): ColorUniforms => ({
  primaryColor: new Vector3(...primary),
  edgeColor: new Vector3(...edge),
});

export const hermiteColorUniforms = {
  white: colors([1, 1, 1], [0, 0, 0]),
  lavender: colors([0.25, 0, 1], [1, 1.8, 1.2]),
  darkWood: colors([0.18, 0.04, 0.016], [-40, -25, -25]),
  mint: colors([0, 0.7, 0.9], [3.9, 1e-6, 1.8]),
  grass: colors([0.2, 0.7, 0.2], [-4, -4, -4]),
  ocean: colors([0, 0, 1], [1, 1.2, 1e-5]),
  lemon: colors([1, 1, 0], [0.001, 0.001, 1]),
  peach: colors([1, 0.25, 0.1], [-3, -5, -8]),
  redRose: colors([1, 0.04, 0.25], [3, -0.2, -1e-8]),
  violet: colors([0.5, 0, 0.8], [1.8, 50, 1e4]),
  gothic: colors([0.05, 0.05, 0.15], [65, 90, 40]),
  grey: colors([0.4, 0.4, 0.4], [1.7, 1.9, 1.9]),
  cloud: colors([0.995, 0.995, 1], [1.2, 0.9, 1e-8]),
};

/** @public */
export const defaultColorUniforms = hermiteColorUniforms.white;

/** The coordinates as a plain object. Anything but a finite number reads as 0, since payloads come from other devices. */
export function plainVector(vector: { x?: unknown; y?: unknown; z?: unknown } | undefined): {
  x: number;
  y: number;
  z: number;
} {
  const finite = (value: unknown) => (Number.isFinite(value) ? (value as number) : 0);
  return { x: finite(vector?.x), y: finite(vector?.y), z: finite(vector?.z) };
}

/** The frame of a dot whose up axis points along `direction`. */
export function dotFrame(direction: Vector3): { up: Vector3; right: Vector3 } {
  const up = direction.clone().normalize();
  return { up, right: new Vector3(0, 1, 0).cross(up).normalize() };
}

const defaultFrame = dotFrame(new Vector3(-1, -2, -3));

export const defaultHermiteSplineUniforms = {
  baseColor: 0xffffff,
  metalness: 1,
  roughness: 1,
  doubleSided: true,
  ...defaultColorUniforms,
};

export const defaultHermiteSphereUniforms = {
  ...defaultHermiteSplineUniforms,
  p0: { x: 0, y: 0, z: 0 },
  up: plainVector(defaultFrame.up),
  right: plainVector(defaultFrame.right),
};
