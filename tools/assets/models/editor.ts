/*
 * Builds note markers, avatars, a controller, crop handles and plain helper solids. Markers are
 * flat outlines drawn twice, once grown as a rim and once at true size in front of it, then
 * mirrored for the back. Avatars join a decorated head, a blended body and the gear that the
 * caller passes in. The closing table pairs output paths with builders, and two of the library
 * models serve both the JSON library and files of their own.
 */
import { Colors } from '../../../src/ui/panelKit/Colors';
import { type Assets, modelFile } from '../Asset';
import { blob, limb, lump, sides } from '../kit/blob';
import { along, cos, sin, times, type V2 } from '../kit/math';
import { mirrored, type Outline, oval, place, rectangle, stroke } from '../kit/outlines';
import { blend, C, type Paint } from '../kit/palette';
import { decorated, flat } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, box, drum, egg, lathe, torus, tube, turned } from '../kit/solids';
import type { GltfOptions } from '../output/writeGltf';

/**
 * With this growth the ring's rim spans radii 0.395 to 0.6 around paint that spans 0.43 to 0.565.
 */
const RIM = 0.035;
const UNPAINTED: GltfOptions = { attributes: [] };

/** The parts of a note marker, each grown by `grow`. */
type MarkerOutline = (grow: number) => Outline;
/**
 * The inner circle shrinks while the outer one grows, so the rim shows on both edges. `flat`
 * treats the inner circle as a hole.
 */
const ring: MarkerOutline = (grow) => [
  ...oval(0, 0, 0.565 + grow, undefined, 32),
  ...oval(0, 0, 0.43 - grow, undefined, 32),
];
const dot =
  (radius: number): MarkerOutline =>
  (grow) =>
    oval(0, 0, radius + grow, undefined, 20);
const dashes: MarkerOutline = (grow) =>
  times(4, (i) => {
    // Each dash covers 56 degrees and starts 17 degrees into its quarter, which leaves gaps of 34
    // degrees.
    const arc = along(7, (t): V2 => [0.5 * cos(i * 90 + 17 + t * 56), 0.5 * sin(i * 90 + 17 + t * 56)]);
    // In an SVG path, further pairs after `M` are line-tos, so the joined numbers form a polyline.
    // The width grows by twice `grow`, once for each side.
    return stroke(
      `M${arc
        .flat()
        .map((value) => value.toFixed(4))
        .join(' ')}`,
      0.13 + 2 * grow,
    );
  }).flat();
/**
 * The tip moves by 2.2 times `grow` because it is sharp: with a half angle of about 27 degrees, an
 * even rim needs 1 / sin(27°) ≈ 2.2. The quarter step at the shoulders likewise keeps the slanted
 * edges at an even distance.
 */
const pencil: MarkerOutline = (grow) => {
  const [w, top] = [0.085 + grow, 0.3 + grow];
  return place(
    [
      [
        [0, -0.32 - 2.2 * grow],
        [w, -0.15 - grow / 4],
        [w, top],
        [-w, top],
        [-w, -0.15 - grow / 4],
      ],
    ],
    0,
    0,
    1,
    -45,
  );
};

/** A flat marker with a thin rim, so that it reads on any wall. */
function marker(
  parts: MarkerOutline[],
  paint: Parameters<Shape['paint']>[0] = '#fff',
  rim: Paint = C.ink,
): Shape {
  const layer = (grow: number) => join(parts.map((part) => flat(part(grow))));
  // The paint sits 0.02 in front of the rim, so the two layers do not compete for the same depth.
  const front = join(layer(RIM).paint(rim), layer(0).at(0, 0, 0.02).paint(paint));
  return join(front, front.scale(1, 1, -1)).finish('glow');
}

const plainMarker = () => marker([ring, dot(0.22)]);
/**
 * Runs from pink at the upper left to purple at the lower right. At (0.3, -0.3) the share of
 * purple is 0.92; `blend` clamps whatever passes 1 further out.
 */
const selectedMarker = () =>
  marker([ring, dot(0.3)], ({ x, y }) => blend(Colors.pink, Colors.purple, 0.5 + (x - y) * 0.7));

/** A floating character that faces +Z from behind the camera that it represents. */
function avatar(paint: Paint, ...gear: Shape[]): Shape {
  // The order matters: later decals are lifted higher, so the eyes and mouth lie above the ink
  // panel.
  const head = decorated(
    egg(0.125, 0.11, 0.11, 28).paint(C.white),
    [rectangle(0, 0, 0.17, 0.11, 0.055), C.ink],
    [mirrored(oval(0.038, 0.008, 0.014, 0.021)), C.mint, 'glow'],
    [stroke('M-.018 -.026Q0 -.04 .018 -.026', 0.007), C.mint, 'glow'],
  );
  const body = blob(
    0.02,
    18,
    limb([0, -0.19, 0], [0, -0.29, 0], 0.08, 0.04),
    sides((s) => limb([s * 0.08, -0.17, 0], [s * 0.125, -0.25, 0.02], 0.024)),
  );
  const ears = drum(0.042, 0.03).turnZ(-90).at(0.112, 0).pair();
  // Only the body and ears take the avatar's paint; the head and gear keep their own.
  return join(head, join(body, ears).paint(paint), gear).at(0, 0, -0.08);
}

/**
 * The rod starts at y = 0.1, inside the head's top at 0.11, so no gap shows at its foot.
 */
const antenna = () =>
  join(
    tube(
      [
        [0, 0.1, 0],
        [0, 0.16, 0],
      ],
      0.005,
    ).paint(C.slate),
    ball(0.018).at(0, 0.165).paint(C.yellow),
  );
/**
 * The decal is projected while the box is still centred, so its outline is relative to the phone;
 * `at` then moves both together.
 */
const phone = () =>
  decorated(box(0.075, 0.135, 0.012, 0.005).paint(C.slate), [oval(-0.018, 0.046, 0.01), C.sky]).at(
    0.105,
    -0.21,
    0.055,
  );
/**
 * The ring is stretched to match the head: 0.118 × 1.05 ≈ 0.124 across and 0.118 × 0.94 ≈ 0.111
 * deep, against the egg's 0.125 and 0.11.
 */
const headset = () =>
  join(
    decorated(box(0.2, 0.1, 0.08, 0.03).paint(C.slate), [
      rectangle(0, 0, 0.14, 0.03, 0.015),
      C.sky,
      'glow',
    ]).at(0, 0.015, 0.1),
    torus(0.118, 0.012).scale(1.05, 1.6, 0.94).at(0, 0.03).paint(C.slate),
  );

function controller(): Shape {
  const grip = blob(
    0.1,
    20,
    limb([0, -0.02, 0], [0, -0.2, -0.36], 0.1, 0.085),
    lump([0, 0.04, 0.06], 0.17, 0.07, 0.19),
  );
  return join(
    grip.paint(C.white),
    torus(0.21, 0.028).scale(1, 1.8, 1).turnX(65).at(0, 0.17, 0.22).paint(C.slate),
    turned(
      [
        [0.015, 0],
        [0.015, 0.05],
        [0.045, 0.05],
        [0.045, 0.075],
      ],
      0.01,
    )
      .at(0.06, 0.09, 0.1)
      .paint(C.ink),
    [0.02, 0.11].map((z) => drum(0.03, 0.03).at(-0.06, 0.09, z).paint(C.purple)),
  );
}

/** An L-shaped profile with legs of 1 towards -y and +z. */
const cropEdge = () =>
  join(box(1, 1, 0.3, 0.001).at(0, -0.5, 0.15), box(1, 0.3, 0.7, 0.001).at(0, -0.15, 0.65));
/**
 * Three bars of length 1 from the origin. Those along -y and +z match the legs of `cropEdge`.
 */
const cropCorner = () =>
  join(
    (
      [
        [1, 0, 0],
        [0, -1, 0],
        [0, 0, 1],
      ] as const
    ).map((end) => tube([[0, 0, 0], end], 0.05)),
  );

/**
 * The keys become the entry names in the JSON library, so renaming one changes that file.
 */
const LIBRARY_MODELS = {
  spatialTargetSelected: modelFile(selectedMarker),
  spatialTargetUnSelected: modelFile(plainMarker),
  placeholder: modelFile(() => box(1, 1, 1, 0.05), UNPAINTED),
};

const NOTES = 'spatial-notes/models';

export const editorModels: Assets = {
  // The asset library is compiled into the app.
  '../../src/editor/assets/GLTFModels.json': async () => {
    // `Promise.all` keeps the order of its input, so entries stay in the order of `LIBRARY_MODELS`
    // whichever finishes first.
    const entries = Object.entries(LIBRARY_MODELS).map(async ([name, make]) => [name, await make()]);
    return `${JSON.stringify(Object.fromEntries(await Promise.all(entries)), null, 2)}\n`;
  },
  [`${NOTES}/spatialTarget/spatialTarget.gltf`]: LIBRARY_MODELS.spatialTargetUnSelected,
  [`${NOTES}/spatialTargetSelectRebranded/spatialTarget_Select.gltf`]: LIBRARY_MODELS.spatialTargetSelected,
  [`${NOTES}/spatialTargetEdit/spatialTarget_Edit.gltf`]: modelFile(() => marker([ring, pencil])),
  [`${NOTES}/spatialTargetDragged/spatialTarget_Drag.gltf`]: modelFile(() => marker([dashes, dot(0.1)])),
  // Points along -Z, the forward axis.
  [`${NOTES}/cone/SpatialCone.gltf`]: modelFile(
    () =>
      turned(
        [
          [0.28, -0.4],
          [0.01, 0.4],
        ],
        0.04,
      ).turnX(-90),
    UNPAINTED,
  ),
  [`${NOTES}/sphere/SpatialSphere.gltf`]: modelFile(() => ball(0.28, 18), UNPAINTED),
  'misc/cylinder/obj_Cylinder.gltf': modelFile(
    () =>
      turned(
        [
          [1, -1],
          [1, 1],
        ],
        0.02,
        12,
      ),
    UNPAINTED,
  ),
  'mesh-crop/box/corner2/corner2.gltf': modelFile(cropCorner, UNPAINTED),
  'mesh-crop/box/edge1/ShapeL.gltf': modelFile(cropEdge, UNPAINTED),
  'splines/pipe/Pipe.gltf': modelFile(
    () =>
      lathe(
        along(12, (t) => [1, t]),
        12,
      ).turnZ(-90),
    UNPAINTED,
  ),
  'v2/avatars/phone/Avatar.gltf': modelFile(() => avatar(C.pink, phone()), { shaded: true }),
  'v2/avatars/remote/Avatar.gltf': modelFile(() => avatar(C.purple, antenna()), { shaded: true }),
  'v2/VR/VRAvatar_noControllers/AvatarVR_noControllers.gltf': modelFile(() => avatar(C.teal, headset()), {
    shaded: true,
  }),
  'v2/VR/R_Controller/R_Controller.gltf': modelFile(controller, { shaded: true }),
};
