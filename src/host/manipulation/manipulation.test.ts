/*
 * Checks the manipulation helpers with real math and scene objects and hand-computed results. The
 * rotation and transform tests apply a helper and then look at where a vector or entity ends up,
 * with a tolerance for rounding. The sampling tests pass a callback that records every point it
 * receives; its return value decides whether sampling goes on, so it controls how much of the
 * pattern is seen. The touch tests build their coordinates with `fingers`.
 */
import { expect, test } from 'vitest';
import {
  type Entity,
  Euler,
  Quaternion,
  Scene,
  Transform,
  TransformComponent,
  Vector2,
  Vector3,
} from '#/runtime';
import { almostEquals, almostEqualsNumber } from './almostEquals';
import { DragDisplacementHelper } from './DragDisplacementHelper';
import { DragDisplacementConstants, getDragDisplacementThresholdSq } from './dragThresholds';
import { modifyPositionRelativeToRoot } from './modifyPositionRelativeToRoot';
import { lookAt, lookInDirection, rotateBy, rotateSpherical } from './rotations';
import { isRectangleSelection, isSquareSelection } from './samples';
import {
  calculateTwoTouchPinchDelta,
  calculateTwoTouchRotationAngle,
  calculateTwoTouchSwipeDelta,
} from './twoTouches';

const SQUARE_CANVAS = { width: 100, height: 100 };

test('comparisons are strict', () => {
  // A difference of exactly 1e-10 is already outside the default tolerance, while 0.9e-10 is
  // inside.
  expect([almostEqualsNumber(0, 1e-10), almostEqualsNumber(0, 0.9e-10)]).toEqual([false, true]);
  expect(almostEquals.quaternion(new Quaternion(0, 0, 0, 1), new Quaternion(0, 0, 0, -1), 0.1)).toBe(false);
});

test('rotates about local and parent axes', () => {
  const local = new Quaternion();
  const parent = new Quaternion();
  // Both start with the same quarter turn about up, so they differ only in the side on which the
  // second turn is multiplied.
  for (const quaternion of [local, parent]) rotateBy('up', Math.PI / 2, quaternion);
  rotateBy('right', Math.PI / 2, local);
  rotateBy(new Vector3(1, 0, 0), Math.PI / 2, parent, true);
  const up = () => new Vector3(0, 1, 0);
  // The local turn about right acts on the vector first, taking up to (0, 0, 1); the earlier turn
  // about up then takes that to (1, 0, 0).
  expect(almostEquals.vector3(up().applyQuaternion(local), new Vector3(1, 0, 0), 1e-6)).toBe(true);
  // With `premultiply` the turn about up acts first and leaves the up vector alone, so only the
  // turn about x moves it, to (0, 0, 1).
  expect(almostEquals.vector3(up().applyQuaternion(parent), new Vector3(0, 0, 1), 1e-6)).toBe(true);
  // The cast gets an unknown name past the type checker to reach the runtime check.
  expect(() => rotateBy('left' as 'right', 1, local)).toThrow('failed to get a valid axis: left');
});

test('looks along the forward axis', () => {
  const forward = (q: Quaternion) => new Vector3(0, 0, -1).applyQuaternion(q).toArray();
  const q = lookAt(new Vector3(1, 1, 1), new Vector3(4, 1, 1), new Quaternion());
  expect(forward(q)).toEqual([expect.closeTo(1), expect.closeTo(0), expect.closeTo(0)]);
  // This direction is parallel to the default up vector, where a look-at has no unique sideways
  // axis; the result must still point down.
  expect(forward(lookInDirection(new Vector3(0, -2, 0), q))[1]).toBeCloseTo(-1);
  // For a zero direction the eye and the target coincide, and the expected result is the identity,
  // not the previous value of `q`.
  expect(lookInDirection(new Vector3(), q).equals(new Quaternion())).toBe(true);
});

test('an orbit keeps its distance, respects its limits and avoids the poles', () => {
  const center = new Vector3(1, 2, 3);
  // The position is 5 units straight above the centre, so its polar angle is 0 and `minPhi` raises
  // it to 0.5 while the radius stays 5.
  const above = rotateSpherical(0, 0, center, new Vector3(1, 7, 3), { minPhi: 0.5 }).sub(center);
  expect(above.length()).toBeCloseTo(5);
  expect(above.angleTo(new Vector3(0, 1, 0))).toBeCloseTo(0.5);
  const pole = rotateSpherical(0, 0, center, new Vector3(1, 7, 3)).sub(center);
  // Without limits the angle would stay 0; a small horizontal offset shows that it was nudged off
  // the pole.
  expect(Math.hypot(pole.x, pole.z)).toBeGreaterThan(0);
  // (1, 0, 0) has theta π/2, measured from +z. Subtracting π/2 gives 0, which is the +z axis.
  const rotated = rotateSpherical(Math.PI / 2, 0, new Vector3(), new Vector3(1, 0, 0));
  expect(rotated.toArray()).toEqual([expect.closeTo(0), expect.closeTo(0), expect.closeTo(1)]);
});

test('moves a child in world space and preserves its world rotation', () => {
  const scene = new Scene();
  // The scale is uniform so that the combined world matrix has no shear and splits exactly into
  // position, rotation and scale.
  const place = (entity: Entity, x: number, angle: number) =>
    entity.attach(
      new TransformComponent({
        transform: new Transform({
          position: new Vector3(x, 0, 0),
          quaternion: new Quaternion().setFromEuler(new Euler(0, angle, angle)),
          scale: new Vector3(2, 2, 2),
        }),
      }),
    );
  const parent = place(scene.createEntity(), 3, 1).transform();
  const child = place(scene.createEntity(), 1, 2).transform();
  child.setParent(parent);
  const before = child.getWorldTransform(new Transform());
  modifyPositionRelativeToRoot(child, (position) => position.set(5, 6, 7));
  const after = child.getWorldTransform(new Transform());
  expect(after.position.distanceTo(new Vector3(5, 6, 7))).toBeCloseTo(0);
  expect(after.quaternion.angleTo(before.quaternion)).toBeCloseTo(0);
  expect(after.scale.distanceTo(before.scale)).toBeCloseTo(0);

  // From here on the parent is used as a root entity: its local position is its world position,
  // and the edit must also mark the transform as dirty.
  scene.clean();
  modifyPositionRelativeToRoot(parent, (position) => position.setY(9));
  expect([parent.getPosition(new Vector3()).y, parent.isDirty()]).toEqual([9, true]);
});

/** Two touches, given their distance, their angle in degrees and the x of their midpoint. */
function fingers(length: number, degrees: number, x = 0) {
  const angle = (degrees * Math.PI) / 180;
  const [dx, dy] = [(Math.cos(angle) * length) / 2, (Math.sin(angle) * length) / 2];
  // The order x0, x1, y0, y1 matches the parameters of the two-touch functions, so two results can
  // be spread into one call.
  return [x - dx, x + dx, -dy, dy] as const;
}

// The numbers in each row are the expected rotation in degrees, pinch and horizontal swipe. In the
// last row the raw angle difference is -358°, which counts as a wrap and gives 0.
test.each([
  ['held still', fingers(1, 30), fingers(1, 30), 0, 0, 0],
  ['spread and rotated', fingers(1, 10), fingers(1.5, 40), 30, 0.5, 0],
  ['moved to the right', fingers(1, 10), fingers(1, 10, 0.1), 0, 0, 0.1],
  ['rotated across ±180°', fingers(1, 179), fingers(1, -179), 0, 0, 0],
])('two fingers %s', (_, a, b, degrees, pinch, swipe) => {
  expect(calculateTwoTouchRotationAngle(...a, ...b)).toBeCloseTo((degrees * Math.PI) / 180);
  expect(calculateTwoTouchPinchDelta(...a, ...b)).toBeCloseTo(pinch);
  expect(calculateTwoTouchSwipeDelta(...a, ...b, new Vector2()).x).toBeCloseTo(swipe);
});

test('the square is sampled in a spiral', () => {
  const pairs: string[] = [];
  isSquareSelection(0, 0, { width: 100, height: 200 }, ({ x, y }) => {
    // Turns an offset back into its grid index: the square spans -0.125 to 0.125 in steps of 0.25
    // / 9, so offset -0.125 is index 0 and 0.125 is index 9.
    const index = (offset: number) => Math.round((offset + 0.125) / (0.25 / 9));
    // The canvas is twice as high as wide, so x offsets arrive doubled; halving them recovers the
    // column.
    pairs.push(`${index(x / 2)}${index(y)}`);
    return false;
  });
  expect(pairs.slice(0, 11).join(' ')).toBe('55 45 44 54 64 65 66 56 46 36 35');
  // Nine steps have ten grid lines per axis, so a full run visits 100 different points and ends in
  // a corner.
  expect([pairs.length, new Set(pairs).size, pairs.at(-1)]).toEqual([100, 100, '90']);
});

test('the line between two fingers is sampled from its midpoint', () => {
  const samples: number[] = [];
  // `push` returns the new length, so the test passes on the eighth sample: one full run across
  // the line, plus the first sample of the next.
  const isHit = isRectangleSelection(0, 0, -0.5, 0.5, SQUARE_CANVAS, ({ y }) => samples.push(y) === 8);
  const middle = 7 / 13 - 0.5;
  // Running sums, as each sample starts from the one before. Index 4 of 7 adds 4/7 × 0.15 - 0.075
  // = 0.0107, then index 5 adds 0.0321 to give 0.0429.
  const offsets = [0.0107, 0.0429, 0.0321, 0.0857, 0.0536, 0.1286, 0.075];
  expect(isHit).toBe(true);
  expect(samples.slice(0, 7)).toEqual(offsets.map((offset) => expect.closeTo(middle + offset, 4)));
  // The sum starts afresh at the next point along the line, index 8 of 13.
  expect(samples[7]).toBeCloseTo(8 / 13 - 0.5 + 0.0107, 4);
});

test.each([
  ['no iterations', { iterations: 0 }, 0],
  ['negative iterations', { iterations: -3 }, 0],
  ['one iteration', { iterations: 1 }, 1],
  ['no distance', { distance: 0 }, 1],
])('a square with %s', (_, config, count) => {
  const samples: number[][] = [];
  // A length is never below 0, so the callback always returns false and sampling is not cut short.
  // `toArray` takes a copy because each sample reuses one vector.
  isSquareSelection(0.1, 0.2, SQUARE_CANVAS, (at) => samples.push(at.toArray()) < 0, config);
  expect(samples).toEqual(Array(count).fill([0.1, 0.2]));
});

test("a pointer's displacement is measured from its first position", () => {
  const helper = new DragDisplacementHelper();
  const { POINTER_IDENTIFIER } = DragDisplacementConstants;
  expect(helper.getDragDispacementSq({ x: 1, y: 1 }, 0)).toBe(0);
  const position = new Vector2(0, 0);
  helper.maybeSetInitialPointer(position, POINTER_IDENTIFIER);
  // `set` changes the vector passed in the first call. The displacement below is nonzero only if
  // the helper copied the coordinates and ignored this second start.
  helper.maybeSetInitialPointer(position.set(0.04, 0), POINTER_IDENTIFIER);
  const threshold = getDragDisplacementThresholdSq('NormalizedScreenCoordinates');
  // The squared distance equals the squared threshold exactly: both are 0.04 ** 2.
  expect(helper.getDragDispacementSq(position, POINTER_IDENTIFIER)).toBe(threshold);
  // An empty list of kept pointers forgets them all, so the next call sets a new start.
  helper.maybeRemoveInitialPointers([]);
  helper.maybeSetInitialPointer(position, POINTER_IDENTIFIER);
  expect(helper.getDragDispacementSq(position, POINTER_IDENTIFIER)).toBe(0);
});
