/*
 * Renders a short looping-style clip of a figure walking round a room while its phone colours the
 * tiles it has seen. Everything follows from the time alone: a pose function gives position and
 * direction, and each tile's first sighting is worked out once when the module loads. A frame then
 * compares its time with those moments and draws an SVG, and the export renders the frames in
 * order and encodes them.
 */
import type { Assets } from '../Asset';
import { mp4 } from '../output/encode';

const [WIDTH, HEIGHT] = [560, 420];
const FRAMES_PER_SECOND = 24;
const SECONDS = 7.5;
/** The walk begins and ends here, in seconds. */
const [START, END] = [0.5, 6];

/**
 * ROOM and WALL_HEIGHT must stay multiples of TILE, here 8 and 3 tiles, or the last tiles would
 * stick out past the edge.
 */
const ROOM = 6;
const TILE = 0.75;
const WALL_HEIGHT = 2.25;
/**
 * Half the viewing angle in radians, about 26 degrees to each side.
 */
const HALF_VIEW = 0.45;

type Point = readonly [x: number, y: number, z: number];

/** Isometric, with the far corner of the room at the top. */
const project = ([x, y, z]: Point) =>
  `${(WIDTH / 2 + (x - z) * 39).toFixed(1)},${(118 + (x + z) * 21.5 - y * 42).toFixed(1)}`;

/**
 * Eases from 0 to 1 and holds those values outside the range. `from` and `to` must differ, since
 * their difference is the divisor.
 */
const smooth = (from: number, to: number, value: number) => {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
};

/** Where the walker is, and in which direction the phone points. */
function poseAt(time: number) {
  // Mixes 35% eased with 65% steady progress, so the walk starts and stops softly without
  // crawling. Both parts are clamped, so the walker stands still before START and after END.
  const turn =
    smooth(START, END, time) * 0.35 + ((Math.min(END, Math.max(START, time)) - START) / (END - START)) * 0.65;
  // Covers 2.06 pi, slightly more than a full circle, so the path closes over its start. The same
  // angle serves as direction, which makes the phone point away from the room's centre.
  const angle = Math.PI * (1.25 + 2.06 * turn);
  return {
    x: ROOM / 2 + 1.15 * Math.cos(angle),
    z: ROOM / 2 + 1.15 * Math.sin(angle),
    direction: angle,
  };
}

/**
 * Dividing by 139 puts the 140 samples on both START and END, about 0.04 s apart, close to one
 * frame.
 */
const steps = Array.from({ length: 140 }, (_, i) => START + ((END - START) * i) / 139);

/** When the phone first sees a point, in seconds. */
function seenAt(x: number, z: number): number {
  const time = steps.find((step) => {
    const pose = poseAt(step);
    const angle = Math.atan2(z - pose.z, x - pose.x) - pose.direction;
    // Sine and cosine wrap the difference into -pi to pi. Without this, a difference of 6.2, which
    // is really about -0.08, would count as out of view.
    return Math.abs(Math.atan2(Math.sin(angle), Math.cos(angle))) < HALF_VIEW;
  });
  // The middle of the room, which the walker has always in the back.
  return time ?? START + (END - START) * 0.8;
}

interface Tile {
  corners: Point[];
  light: number;
  seen: number;
}

/**
 * Makes 64 floor tiles and 24 for each of the two far walls. Sight is tested on the floor plan
 * only, so `y * 0.08` delays the higher rows: the third, at 1.5, follows 0.12 s after the first.
 */
function tiles(): Tile[] {
  const result: Tile[] = [];
  for (let a = 0; a < ROOM; a += TILE) {
    const middle = a + TILE / 2;
    for (let b = 0; b < ROOM; b += TILE) {
      result.push({
        corners: [
          [a, 0, b],
          [a + TILE, 0, b],
          [a + TILE, 0, b + TILE],
          [a, 0, b + TILE],
        ],
        light: 1,
        seen: seenAt(middle, b + TILE / 2),
      });
    }
    for (let y = 0; y < WALL_HEIGHT; y += TILE) {
      const top = y + TILE;
      result.push(
        {
          corners: [
            [a, y, 0],
            [a + TILE, y, 0],
            [a + TILE, top, 0],
            [a, top, 0],
          ],
          light: 0.72,
          seen: seenAt(middle, 0) + y * 0.08,
        },
        {
          corners: [
            [0, y, a],
            [0, y, a + TILE],
            [0, top, a + TILE],
            [0, top, a],
          ],
          light: 0.86,
          seen: seenAt(0, middle) + y * 0.08,
        },
      );
    }
  }
  return result;
}

/**
 * Must come after `steps`, which `seenAt` reads while this line runs.
 */
const TILES = tiles();
const MISSING = [92, 98, 122];
const COVERED = [184, 148, 255];

function frame(time: number): string {
  const surfaces = TILES.map(({ corners, light, seen }) => {
    // A tile takes 0.35 s to change colour after it is first seen.
    const level = smooth(seen, seen + 0.35, time);
    const color = MISSING.map((from, i) =>
      Math.round((from + ((COVERED[i] as number) - from) * level) * light),
    );
    return `<polygon points="${corners.map(project).join(' ')}" fill="rgb(${color})" stroke="#131a35" stroke-opacity=".35" stroke-width="1.2"/>`;
  });
  const { x, z, direction } = poseAt(time);
  // Before START no step qualifies, so the trail is empty; afterwards it grows to the present
  // position.
  const path = steps.filter((step) => step <= time).map((step) => poseAt(step));
  const line = path.map((pose) => project([pose.x, 0, pose.z])).join(' ');
  // Five points approximate the arc of the view. The walker is 1.15 from the centre and the arc
  // 1.7 further, so it ends at 2.85, inside the room's half width of 3.
  const rim = [-1, -0.5, 0, 0.5, 1].map((side) => {
    const angle = direction + side * HALF_VIEW;
    return project([x + 1.7 * Math.cos(angle), 0, z + 1.7 * Math.sin(angle)]);
  });
  const [column, row] = project([x, 0, z]).split(',').map(Number) as [number, number];
  // Runs from 6.1 to 6.4 s, fading the view out while the tick fades in and grows from 0.4 to
  // 0.75.
  const done = smooth(END + 0.1, END + 0.4, time);
  return `<rect width="${WIDTH}" height="${HEIGHT}" fill="#131a35"/>${surfaces.join('')}
    <polyline points="${line}" fill="none" stroke="#ff78a6" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>
    <polygon points="${project([x, 0, z])} ${rim.join(' ')}" fill="#fff" opacity="${0.42 * (1 - done)}"/>
    <ellipse cx="${column}" cy="${row + 3}" rx="15" ry="8" fill="#131a35" opacity=".4"/>
    <rect x="${column - 6}" y="${row - 46}" width="12" height="46" rx="6" fill="#fff"/>
    <circle cx="${column}" cy="${row - 56}" r="9.5" fill="#fff"/>
    <g opacity="${done}" transform="translate(${column + 40} ${row - 76}) scale(${0.4 + 0.35 * done})">
      <circle r="26" fill="#4fcea1"/>
      <path d="M-11 1l8 8 15-17" fill="none" stroke="#fff" stroke-width="5.5" stroke-linecap="round" stroke-linejoin="round"/>
    </g>`;
}

/** Shows how to record a place: walk round it once, until the phone has seen everything. */
export const captureTip: Assets = {
  'tutorials/capture.mp4': async (renderer) => {
    const frames: Buffer[] = [];
    // 7.5 s at 24 frames give 180 frames, the last at about 7.46 s. Awaiting each one keeps them
    // in playing order.
    for (let i = 0; i < SECONDS * FRAMES_PER_SECOND; i++) {
      frames.push(await renderer.svg(WIDTH, HEIGHT, frame(i / FRAMES_PER_SECOND)));
    }
    return mp4(frames, FRAMES_PER_SECOND);
  },
};
