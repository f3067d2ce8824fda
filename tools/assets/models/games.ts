/*
 * Builds the balls, hoop, gem and ring-shaped props of the games, mostly by revolving or lofting
 * profiles. Colours come either from paint on whole parts or from functions that choose by
 * position and texture coordinate. The hoop alone returns several parts, because its net hangs on
 * an animated joint while the board stays still.
 */
import { type Assets, modelFile } from '../Asset';
import { along, cos, cycle, sin, type V2, type V3 } from '../kit/math';
import { joint, wave } from '../kit/motion';
import { path, rectangle, rounded } from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { flat, slab } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, box, fillet, lathe, loft, torus, tube, turned } from '../kit/solids';

const HOOP_SCALE = 0.325;

function basketball(): Shape {
  // The seams reach a radius of 0.504 and the ball 0.497, so they stand out by 0.007.
  const seam = torus(0.49, 0.014, 40, 6);
  // `x` swings between 0.55 and 0.81 twice per turn, and `radius` is chosen so that the curve
  // stays on a sphere.
  const curved = along(40, (t): V3 => {
    const x = 0.68 - 0.13 * cos(t * 720);
    const radius = Math.sqrt(1 - x * x);
    return [0.49 * x, 0.49 * radius * cos(t * 360), 0.49 * radius * sin(t * 360)];
  });
  const seams = join(seam, seam.turnZ(90), tube(curved, 0.014, 6, 40).pair());
  return join(ball(0.497, 32).paint('#f5791b'), seams.paint(C.ink)).finish('matt');
}

/** Modelled in metres around the colliders, then divided by the scale that the game applies. */
function hoop() {
  const outline = rounded(
    path('M-.25 .06 .25 .06 .31 .12 .31 .34 .18 .463 -.18 .463 -.31 .34 -.31 .12'),
    0.07,
    4,
  );
  // The smaller rectangle becomes a hole, which leaves a frame 0.017 wide. It is placed at z =
  // 0.027, just in front of the white slab's face at 0.025.
  const target = [...rectangle(0, 0.185, 0.22, 0.17, 0.02), ...rectangle(0, 0.185, 0.186, 0.136, 0.008)];
  const board = join(
    slab(outline, 0.044, 0.012).paint(C.red),
    slab(outline, 0.05, 0.004).at(0, -0.255).scale(0.93, 0.9, 1).at(0, 0.255).paint(C.white),
    flat(target).at(0, 0, 0.027).paint(C.red),
    join(
      torus(0.12, 0.009, 32).at(0, 0.087, 0.2),
      box(0.08, 0.014, 0.07).at(0, 0.087, 0.05),
      box(0.1, 0.06, 0.014).at(0, 0.085, 0.028),
    ).paint(C.orange),
  );
  const cord = along(5, (t): V3 => {
    const radius = 0.118 - 0.036 * sin(t * 90);
    return [radius * sin(t * 75), -0.15 * t, radius * cos(t * 75)];
  });
  const net = tube(cord, 0.003, 4, 5)
    .pair()
    .ring(12)
    .paint(({ y }) => (y < -0.11 ? C.red : C.white), 'matt')
    .at(0, 0.087, 0.2);
  // The centre of the rim, divided by the same scale as the net, so that the net turns and
  // stretches about its top.
  const pivot: V3 = [0, 0.087 / HOOP_SCALE, 0.2 / HOOP_SCALE];
  return [
    board.scale(1 / HOOP_SCALE),
    joint(
      pivot,
      (t) => ({ turn: [0, 7 * wave(t), 0], scale: [1, 1 + 0.03 * wave(t, 2), 1] }),
      net.scale(1 / HOOP_SCALE),
    ),
  ];
}

/** Open between +X and +Z. u goes once around the full circle; v goes up the outer wall and on around the section. */
function threeQuarterRing(): Shape {
  const section = fillet(
    [
      [2, -0.25],
      [2, 0.25],
      [1.3, 0.25],
      [1.3, -0.25],
    ],
    0.05,
    2,
    true,
  );
  // Starts the section in the middle of a rounded corner and repeats that point at the end. The 13
  // rows then fall into four faces of three steps each.
  const loop = [...section.slice(1), ...section.slice(0, 2)];
  const ring = loft(
    loop.map(([r, y]) => along(48, (u): V3 => [r * sin(90 + u * 270), y, r * cos(90 + u * 270)])),
  );
  const uvs = cycle(ring.pieces, 0).geometry.getAttribute('uv');
  // A row has 49 points for 48 steps. `u` stops at 0.75 because the ring covers 270 degrees, and
  // `v` gains 1 per face: rows 0 to 3 get 0, 0.07, 0.93 and 1, so the narrow roundings take little
  // of the texture.
  for (let i = 0; i < uvs.count; i++) {
    const row = Math.floor(i / 49);
    uvs.setXY(i, uvs.getX(i) * 0.75, Math.floor(row / 3) + cycle([0, 0.07, 0.93], row));
  }
  // The first end lies at +X and faces +Z. The other is mirrored and turned to lie at +Z and face
  // +X, so both look into the opening.
  const end = flat([section]);
  return join(ring, end, end.scale(1, 1, -1).turnY(-90));
}

function gameBall(): Shape {
  const gores = [C.yellow, C.white, C.coral, C.white, C.sky, C.white];
  // The 36 sides divide evenly by six, so the colour borders fall on edges of the mesh.
  return ball(0.5, 36).paintFaces(({ y }, _, uv) =>
    Math.abs(y) > 0.475 ? C.navy : cycle(gores, Math.floor(uv.x * 6)),
  );
}

function gem(): Shape {
  const profile: V2[] = [
    [0, -0.24],
    [0.275, 0.07],
    [0.275, 0.09],
    [0.17, 0.22],
    [0, 0.22],
  ];
  // Every other facet is lighter by 0.3: at y = 0.08 the shares are 0.46 and 0.76.
  return lathe(profile, 8)
    .faceted()
    .paintFaces(({ y }, _, uv) => blend(C.teal, '#b9f6ff', 0.3 + y * 2 + 0.3 * (Math.floor(uv.x * 8) % 2)));
}

export const gameModels: Assets = {
  'basketball/normalBall/obj_Basketball.gltf': modelFile(basketball),
  'basketball/hoop_copy/obj_Basketball_Hoop.gltf': modelFile(hoop, { clips: { idle: 'Rotate' } }),
  'brisko/example/ball/scene.gltf': modelFile(gameBall),
  'brisko/example/logo/discord_logo.gltf': modelFile(gem),
  'prototyping/brisko/threeforthstube.gltf': modelFile(threeQuarterRing, { attributes: ['uv'] }),
  'prototyping/brisko/Placement_Cylinder.gltf': modelFile(
    () =>
      turned(
        [
          [0.35, 0],
          [0.35, 1],
        ],
        0.01,
        40,
      ),
    { attributes: [] },
  ),
};
