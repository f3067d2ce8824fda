// Plain numbers only: the local service builds its sample hoop from these, without the scene runtime.

import {
  BALL_GROUP,
  FLOOR_PHYSICS_MATERIAL,
  HOOP_GROUP,
  TagNames,
  TRIGGER_PHYSICS_MATERIAL,
} from './constants';

type Triple = readonly [x: number, y: number, z: number];
type Rotation = readonly [x: number, y: number, z: number, w: number];

export type ColliderShape =
  { kind: 'plane' } | { kind: 'box'; halfExtents: Triple } | { kind: 'sphere'; radius: number };

/** One kinematic body of the hoop, in the frame of the hoop's parent. */
export interface Collider {
  name: string;
  tags: readonly string[];
  position: Triple;
  quaternion: Rotation;
  scale: Triple;
  shape: ColliderShape;
  settings: {
    mass: number;
    materialName: string;
    collisionFilterGroup: number;
    collisionFilterMask: number;
    collisionResponse?: number;
  };
}

export interface HoopPose {
  position: Triple;
  quaternion: Rotation;
  /** Unit vectors. */
  right: Triple;
  forward: Triple;
}

const UP: Triple = [0, 1, 0];
/** Turns +Z up. */
const FACING_UP: Rotation = [-Math.SQRT1_2, 0, 0, Math.SQRT1_2];
const RING_SEGMENTS = 10;

/** Offsets from the centre of the board and full sizes, in metres. */
const BOARD_PIECES: [right: number, up: number, size: Triple][] = [
  [0, 0, [0.52, 0.35, 0.05]],
  [-0.26, 0, [0.117, 0.2275, 0.05]],
  [0.26, 0, [0.117, 0.2275, 0.05]],
  [0, 0.2, [0.4, 0.05, 0.05]],
  [0, 0.235, [0.35, 0.025, 0.05]],
];

/** The rim, and below it the ring that approximates the net. */
const RINGS: [drop: number, radius: number, segmentSize: Triple][] = [
  [0, 0.12, [0.052, 0.015, 0.0125]],
  [0.11, 0.0925, [0.039, 0.08, 0.00625]],
];

const SOLID = {
  tags: [TagNames.hoopCollision],
  scale: [1, 1, 1],
  settings: {
    mass: 1,
    materialName: FLOOR_PHYSICS_MATERIAL,
    collisionFilterGroup: HOOP_GROUP,
    collisionFilterMask: BALL_GROUP,
  },
} as const;

function offset([x, y, z]: Triple, direction: Triple, distance: number): Triple {
  return [x + direction[0] * distance, y + direction[1] * distance, z + direction[2] * distance];
}

function box(name: string, position: Triple, quaternion: Rotation, [x, y, z]: Triple): Collider {
  return { ...SOLID, name, position, quaternion, shape: { kind: 'box', halfExtents: [x / 2, y / 2, z / 2] } };
}

/** Returns the ground, the backboard, the two rings and the score trigger of a hoop. */
export function hoopColliders(hoop: HoopPose, groundPoint: Triple): Collider[] {
  const board = offset(hoop.position, UP, 0.225);
  const rim = offset(offset(hoop.position, hoop.forward, -0.2), UP, 0.087);
  return [
    {
      ...SOLID,
      name: 'Ground',
      tags: [TagNames.ground, TagNames.hoopCollision],
      position: groundPoint,
      quaternion: FACING_UP,
      shape: { kind: 'plane' },
    },
    ...BOARD_PIECES.map(([right, up, size]) =>
      box('Backboard Piece', offset(offset(board, hoop.right, right), UP, up), hoop.quaternion, size),
    ),
    ...RINGS.flatMap(([drop, radius, size]) =>
      Array.from({ length: RING_SEGMENTS }, (_, i) => {
        const angle = (2 * Math.PI * i) / RING_SEGMENTS;
        const position = offset(offset(rim, UP, -drop), [Math.sin(angle), 0, Math.cos(angle)], radius);
        return box('Rim Segment', position, [0, Math.sin(angle / 2), 0, Math.cos(angle / 2)], size);
      }),
    ),
    {
      name: 'Trigger',
      tags: [TagNames.trigger, TagNames.hoopCollision],
      position: offset(rim, UP, -0.06),
      quaternion: FACING_UP,
      scale: [1, 1, 0.1],
      shape: { kind: 'sphere', radius: 0.025 },
      settings: {
        ...SOLID.settings,
        materialName: TRIGGER_PHYSICS_MATERIAL,
        collisionFilterGroup: HOOP_GROUP | BALL_GROUP,
        collisionResponse: 0,
      },
    },
  ];
}
