/*
 * Builds animated particle clouds in which a few nodes carry many particles. A stream moves its
 * groups up or down and hides their return, while a swarm turns them about the middle; both blend
 * morph targets through the weights of their motion. Particle functions return a single shape at
 * the origin, and the cloud scales, poses and spreads it. The same functions supply a few large,
 * finer particles for the thumbnail, as the whole cloud would be too fine to read.
 */
import type { Vector3 } from 'three';
import { createRandom, smoothstep } from '../../places/build/noise';
import { cos, cycle, discPoint, sin, times } from '../kit/math';
import { type Item, joint, type Motion, ORIGIN, wave } from '../kit/motion';
import { letters, mirrored, oval, path, place, simplify, star } from '../kit/outlines';
import { blend, C } from '../kit/palette';
import { flat } from '../kit/relief';
import { join, type Shape } from '../kit/Shape';
import { ball, curve, egg, lathe, sheet, tube } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';
import { FALL_PAINTS, mapleLeaf } from './plants';

/**
 * Animated nodes in each effect. A cloud holds this many times its count, so confetti with 24 has
 * 192 pieces.
 */
const GROUPS = 8;
const RADIUS = 1.85;
const HEIGHT = 3;
const BRIGHT = [C.pink, C.yellow, C.sky, C.lime, C.purple, C.orange];

interface Cloud {
  /** Particles in each group. */
  count: number;
  /** Returns one particle, about 2 units across. The thumbnail uses a more detailed one. */
  particle(index: number, isCloseUp?: boolean): Shape;
  /** Metres per unit of a particle. */
  scale: number;
  /**
   * The length of the loop. In a stream this is also the time of one complete fall or rise.
   */
  seconds: number;
}

/** A place in the thumbnail: x, y, scale and roll. */
type Spot = readonly [number, number, number, number];
const SPOTS: Spot[] = [
  [-0.7, 0.75, 1.1, 20],
  [1.15, -0.7, 0.9, -25],
  [1.25, 1.35, 0.58, -10],
  [-1.15, -1.15, 0.62, 35],
];

/**
 * Each further particle is set 0.3 back, so overlapping ones keep a clear order. The scale comes
 * from the spot, not from the cloud.
 */
const closeUp = (particle: Cloud['particle'], spots: Spot[]) => () =>
  spots.map(([x, y, scale, roll], i) =>
    particle(i, true)
      .scale(scale)
      .turnZ(roll)
      .at(x, y, i * -0.3),
  );

/**
 * Particles that fall, or rise, through the cloud. Each group is one node with two morph targets: the first shrinks
 * every particle to a point, which hides the return to the start, and the second tilts it.
 */
function stream(
  { count, particle, scale, seconds }: Cloud,
  options: { rises?: boolean; flutter: number },
  spots = SPOTS,
): ModelSpec {
  // Without flutter there is no tilt target, no sway and no roll or pitch, so raindrops stay
  // upright.
  const { rises, flutter } = options;
  const build = () =>
    times(GROUPS, (group) => {
      // Seeding by group makes the cloud come out the same on each run, yet different from group
      // to group.
      const random = createRandom(group);
      const particles = times(count, (i) => {
        const shape = particle(i + group).scale(scale * random.between(0.7, 1.15));
        const [roll, pitch, yaw] = [
          flutter * random.between(-180, 180),
          flutter * random.between(-60, 20),
          random.between(0, 360),
        ];
        // Both poses come from the same shape and differ only by rotation, so their vertices
        // correspond, as morph targets require.
        const pose = (tilt: number) =>
          shape
            .turnZ(roll)
            .turnX(pitch + tilt)
            .turnY(yaw);
        // The groups take turns along one sequence of points, so no index is used twice. With a
        // count of 4, group 2 takes points 2, 10, 18 and 26 of 32.
        const [x, , z] = discPoint(i * GROUPS + group, count * GROUPS, RADIUS);
        // The targets are added before the particle is moved, so that each one shrinks towards its
        // own centre and not towards the middle of the cloud.
        return pose(0)
          .morphs(shape.scale(0.001), ...(flutter ? [pose(50)] : []))
          .at(x, random.between(0, 0.6), z)
          .turnY(i * 67);
      });
      // Groups are an eighth of a loop apart: at t = 0.9 group 2 has the age 0.15, so it is fully
      // shown and has fallen to 2.55. Near ages 0 and 1 `shown` is zero, which sets the shrinking
      // weight to 1 and the tilt to 0, hiding the jump. There must be as many weights as targets,
      // hence the same test of flutter.
      const motion: Motion = (t) => {
        const age = (t + group / GROUPS) % 1;
        const shown = smoothstep(0.02, 0.1, age) * smoothstep(0.98, 0.92, age);
        return {
          move: [
            flutter * 0.14 * wave(t, 2, group * 0.3),
            HEIGHT * (rises ? age : 1 - age),
            flutter * 0.14 * wave(t, 3, group * 0.2),
          ],
          turn: [0, flutter * 9 * wave(t, 1, group * 0.4), 0],
          weights: [1 - shown, ...(flutter ? [shown * wave(t, 5, group * 0.37)] : [])],
        };
      };
      return joint(ORIGIN, motion, particles);
    });
  return effect(build, seconds, closeUp(particle, spots));
}

/** Creatures that circle the middle. `beat` is a particle's other pose, which it takes `beats` times a loop. */
function swarm(
  { count, particle, scale, seconds }: Cloud,
  beat: (index: number) => Shape,
  beats: number,
): ModelSpec {
  const build = () =>
    times(GROUPS, (group) => {
      const random = createRandom(group + 20);
      const direction = group % 2 ? 1 : -1;
      const flyers = times(count, (i) => {
        // The square root spreads flyers evenly by area instead of crowding them inwards. With 16
        // flyers, the one at index 4 gets 0.5 + 1.35 * 0.5 = 1.175.
        const distance = 0.5 + (RADIUS - 0.5) * Math.sqrt((i * GROUPS + group) / (count * GROUPS));
        // The other pose takes the same index and has to have the same vertices, so it may change
        // angles or sizes but not the level of detail.
        const flyer = particle(i + group)
          .morphs(beat(i + group))
          .scale(scale * random.between(0.8, 1.15));
        // The flyer leans over, turns its head towards the direction of flight, moves out to its
        // distance and is then swung to a random place on its circle.
        return flyer
          .turnX(-55)
          .turnY(direction * -90)
          .at(0, random.between(0, 1.7), distance)
          .turnY(random.between(0, 360));
      });
      // One whole turn closes the loop, and `beats` has to be a whole number for the same reason.
      // The weight is shifted to stay between 0 and 1.
      const flight: Motion = (t) => ({
        move: [0.15 * wave(t, 2, group * 0.3), 0.6 + 0.2 * wave(t, 3, group * 0.37), 0],
        turn: [0, direction * 360 * t, 0],
        weights: [0.5 + 0.5 * wave(t, beats, group * 0.25)],
      });
      return joint(ORIGIN, flight, flyers);
    });
  return effect(build, seconds, closeUp(particle, SPOTS.slice(0, 3)));
}

/**
 * The view is straight from the front, which the close-up particles rely on.
 */
const effect = (build: () => Item, seconds: number, thumbnail: () => Item): ModelSpec => ({
  size: 4,
  seconds,
  build,
  closeUp: thumbnail,
  view: { azimuth: 0, elevation: 0 },
});

function bubble(index: number, isCloseUp = false): Shape {
  const sheen = ({ x, y }: Vector3) =>
    blend(cycle(['#6fd8ff', '#8ff5dc'], index), '#ffa8ec', 0.35 + 0.6 * sin(y * 130 + x * 110));
  const shell = ball(1, isCloseUp ? 48 : 14).paint(sheen, 'haze', 0.2);
  // The highlight is a patch on the upper left of the front, at a radius of 1.02 so that it clears
  // the shell. In the cloud it is repeated three times around, since a bubble may be seen from any
  // side.
  const glint = sheet(4, 1, (u, v) => {
    const [around, out] = [105 + u * 55, 52 - v * 12];
    return [1.02 * sin(out) * cos(around), 1.02 * sin(out) * sin(around), 1.02 * cos(out)];
  });
  // From a known point of view the shell can thicken towards its rim, as a real one does.
  return join(
    isCloseUp ? shell.fade(({ z }) => 0.13 + 0.7 * (1 - Math.abs(z)) ** 1.3) : shell,
    glint.ring(isCloseUp ? 1 : 3).paint('#fff', 'haze'),
  );
}

/**
 * Only the angle of the wings depends on `fold`, so the poses at 8 and 70 degrees can be blended.
 */
function butterfly(index: number, isCloseUp = false, fold = 8): Shape {
  const [paint, edge] = cycle(
    [
      [C.orange, '#7a2a12'],
      [C.sky, C.blue],
      [C.pink, C.purple],
      [C.yellow, C.orange],
    ] as const,
    index,
  );
  const steps = isCloseUp ? 10 : 4;
  const lobes = [
    path('M0 0C.1 .7 .7 1 1 .85C1.15 .4 .8 -.05 0 0', steps),
    path('M0 0C.5 .05 .9 -.15 .75 -.6C.5 -1 .1 -.7 0 0', steps),
  ];
  // Every layer lies 0.015 above the one below, which keeps flat shapes from sharing a plane:
  // edge, coloured field, white spot.
  const layers = lobes.map((lobe, i) =>
    join(
      flat(place(lobe, 0.03, 0.01, 0.84)).paint(({ x }) => blend(C.cream, paint, x * 3)),
      flat(oval(0.62 - i * 0.17, i ? -0.4 : 0.5, 0.1, 0.1, steps + 3))
        .at(0, 0, 0.015)
        .paint(C.white),
    ).at(0, 0, 0.015),
  );
  // The layers are mirrored in z for the underside, while the edge is shared.
  const wing = join(
    lobes.map((lobe) => flat(lobe).paint(edge)),
    layers,
    join(layers).scale(1, 1, -1),
  );
  const body = join(
    egg(0.08, 0.45, 0.08, 5),
    tube(
      [
        [0, 0.4, 0],
        [0.2, 0.85, 0],
      ],
      0.02,
      3,
    ).pair(),
  ).paint(C.wood);
  return join(wing.turnY(-fold).pair(), body).finish('leaf');
}

function banknote(): Shape {
  // The lettering is simplified because it is repeated on both sides of every note in the cloud.
  const print = join(
    flat(path('M-.9 -.4 .9 -.4 .9 .4 -.9 .4')).paint('#3fa856'),
    flat(oval(0, 0, 0.36, 0.36, 10))
      .at(0, 0, 0.015)
      .paint('#d9f5c8'),
    flat(mirrored(oval(0.64, 0, 0.11, 0.11, 6)))
      .at(0, 0, 0.015)
      .paint('#d9f5c8'),
    flat(letters('$', 0.58, 'bold').map((contour) => simplify(contour, 0.016)))
      .at(0, 0, 0.03)
      .paint(C.pine),
  );
  return join(
    flat(path('M-1 -.5 1 -.5 1 .5 -1 .5')).paint('#bfe8b0'),
    print.at(0, 0, 0.015).bothSides(),
  ).finish('leaf');
}

function confetti(index: number): Shape {
  // The strip winds through 620 degrees, about 1.7 turns, while it climbs from -1.2 to 1.2.
  const curl = sheet(1, 10, (u, v) => [0.35 * sin(v * 620), v * 2.4 - 1.2 + u * 0.4, 0.35 * cos(v * 620)]);
  const shapes = [
    flat(path('M-.5 -.8 .5 -.8 .5 .8 -.5 .8')),
    flat(oval(0, 0, 0.6, 0.6, 10)),
    curl,
    flat(star(5, 0.9, 0.42)),
    flat(path('M-.7 -.5 .7 -.5 0 .8')),
  ];
  // Five shapes and six colours fall out of step, so a pair repeats only after 30 pieces.
  return cycle(shapes, index).paint(cycle(BRIGHT, index), 'leaf');
}

function firefly(_: number, isCloseUp = false, glow = 1): Shape {
  const sides = isCloseUp ? 24 : 6;
  // The disc fades from the centre to nothing at the radius 1.1; Math.max keeps the base of the
  // power from going negative. Scaling by `glow` comes after the fade, so a dimmer pose has a
  // smaller halo with the same falloff.
  const disc = lathe(
    [
      [1.1, 0],
      [0.6, 0],
      [0, 0],
    ],
    sides + 2,
  )
    .paint('#e4ff4d', 'haze')
    .fade(({ x, z }) => Math.max(0, 1 - Math.hypot(x, z) / 1.1) ** 1.3)
    .scale(glow)
    .turnX(90);
  // Crossed discs glow from every side.
  const halo = isCloseUp ? disc : join(disc, disc.turnY(90), disc.turnX(90));
  const wings = flat(oval(0.34, 0, 0.34, 0.15, sides))
    .turnZ(-28)
    .at(0.03, 0.46, 0.22)
    .pair()
    .paint('#dff1ff');
  const body = join(
    egg(0.2, 0.26, 0.2, sides).at(0, 0.3),
    ball(0.17, sides).at(0, 0.64),
    isCloseUp
      ? tube(
          [
            [0.04, 0.72, 0],
            [0.1, 0.92, 0],
            [0.26, 1.02, 0],
          ],
          0.022,
        ).pair()
      : [],
  );
  return join(
    halo.at(0, -0.2),
    egg(0.28, 0.38, 0.28, sides).at(0, -0.2).paint('#fdffb8'),
    body.paint(C.wood),
    wings,
  ).finish('haze');
}

/**
 * The profile runs from the bottom up to the tip and is widest at y = -0.5. The colour lightens
 * the same way.
 */
const raindrop = (_: number, isCloseUp = false) =>
  lathe(
    curve(
      [
        [0, -1],
        [0.36, -0.87],
        [0.5, -0.5],
        [0.34, 0.05],
        [0, 1],
      ],
      isCloseUp ? 24 : 4,
    ),
    isCloseUp ? 24 : 6,
  ).paint(({ y }) => blend('#2f9dff', '#b5e8ff', 0.5 + y * 0.5));

function snowflake(index: number): Shape {
  const arm = cycle(
    [
      'M.06 .1 .06 .46 .3 .64 .24 .74 .06 .62 .06 .92 0 1',
      'M.07 .12 .07 .3 .26 .4 .07 .48 .07 .62 .19 .78 0 1',
    ],
    index,
  );
  const [half = []] = path(arm);
  // The half arm is mirrored backwards to continue the outline down the other side. The tip is
  // left out of the copy, as it lies on the axis and would appear twice.
  const whole = [
    ...half,
    ...half
      .slice(0, -1)
      .toReversed()
      .map(([x, y]) => [-x, y] as const),
  ];
  // Six arms, 60 degrees apart, form one closed contour. Each drops its last point, which nearly
  // meets the first point of the next arm.
  const flake = flat([
    times(6, (i) =>
      place([whole], 0, 0, 1, i * 60)
        .flat()
        .slice(0, -1),
    ).flat(),
  ]);
  return flake.paint(({ x, y }) => blend('#bfe4ff', '#fff', Math.hypot(x, y) * 1.5), 'haze');
}

const scatter = (count: number, scale: number): Spot[] =>
  times(count, (i) => {
    const [x, , y] = discPoint(i, count, 2);
    return [x, y, scale, i * 53];
  });

/**
 * Clouds of detailed particles use lower counts. The second pose of a swarm keeps the detail off,
 * to match the particles it is blended with.
 */
export const effects: ModelSpecs = {
  Bubbles: stream({ count: 4, particle: bubble, scale: 0.15, seconds: 10 }, { rises: true, flutter: 0 }),
  Butterflies: swarm(
    { count: 2, particle: butterfly, scale: 0.17, seconds: 10 },
    (i) => butterfly(i, false, 70),
    32,
  ),
  Cash: stream({ count: 4, particle: banknote, scale: 0.15, seconds: 6 }, { flutter: 1 }, [
    [-0.3, 1.05, 1.15, 18],
    [0.45, -0.1, 1.15, -16],
    [-0.35, -1.15, 1, 12],
  ]),
  Confetti: stream(
    { count: 24, particle: confetti, scale: 0.065, seconds: 6 },
    { flutter: 1 },
    scatter(21, 0.42),
  ),
  Fireflies: swarm(
    { count: 3, particle: firefly, scale: 0.11, seconds: 16 },
    (i) => firefly(i, false, 0.5),
    6,
  ),
  Leaves: stream(
    { count: 7, particle: (i) => mapleLeaf(cycle(FALL_PAINTS, i)), scale: 0.12, seconds: 8 },
    { flutter: 1 },
  ),
  Rain: stream({ count: 16, particle: raindrop, scale: 0.065, seconds: 1.4 }, { flutter: 0 }, [
    [0, 0, 1.1, 0],
    [-1.3, 0.9, 0.75, 0],
    [1.25, 1.1, 0.65, 0],
    [-1.1, -1.1, 0.6, 0],
    [1.3, -0.9, 0.8, 0],
  ]),
  Snow: stream({ count: 7, particle: snowflake, scale: 0.09, seconds: 10 }, { flutter: 0.8 }),
};
