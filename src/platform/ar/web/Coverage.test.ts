/*
 * Checks how coverage grows while a camera turns on the spot in a closed room of 6 by 3 by 6
 * metres. `record` feeds poses and ray hits to the coverage, and `levelAt` reads back the cell at
 * a point. The stages share one `Coverage` and build on each other, so their order matters until
 * the final reset.
 */
import { BoxGeometry, PerspectiveCamera, Ray, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { CELL_SIZE, Coverage, GRID } from './Coverage';
import { Surfaces } from './Surfaces';

const EYES = new Vector3(0, 1.6, 0);
// Turned inside out, so that its faces point into the room.
const room = new Surfaces(new BoxGeometry(6, 3, 6).scale(-1, 1, 1).translate(0, 1.5, 0));

/** Looks around at eye level, from one yaw to another. */
function record(coverage: Coverage, from: number, to: number): void {
  const camera = new PerspectiveCamera(62, 0.5);
  camera.position.copy(EYES);
  // At 3 m, a step of 0.02 moves the hit by about 6 cm, so a cell of 0.4 m gets more than the four
  // hits that fill it.
  for (let yaw = from; yaw <= to; yaw += 0.02) {
    camera.rotation.set(0, yaw, 0);
    camera.updateMatrixWorld();
    coverage.addPose(camera);
    for (const rise of [-0.3, 0, 0.3]) {
      const hit = room.cast(new Ray(EYES, new Vector3(0, rise, -1).applyEuler(camera.rotation).normalize()));
      if (hit) coverage.cover(hit);
    }
  }
}

function levelAt(coverage: Coverage, x: number, y: number, z: number): number {
  // Has to match the cell order of `levels`: x first, then y, then z.
  const { x: i, y: j, z: k } = new Vector3(x, y, z).sub(coverage.origin).divideScalar(CELL_SIZE).floor();
  return coverage.levels[(k * GRID.y + j) * GRID.x + i] as number;
}

test('what the camera has not seen is known, but not covered', () => {
  const coverage = new Coverage();
  coverage.reset(EYES);
  record(coverage, -0.3, 0.3);
  coverage.explore(EYES, room, 3000);
  const walls: Array<[x: number, y: number, z: number]> = [
    [0, 1.6, -3],
    [0, 1.6, 3],
    [-3, 1.6, 0],
    [3, 1.6, 0],
  ];
  const isCovered = () => walls.map((wall) => levelAt(coverage, ...wall) === 255);
  expect(isCovered()).toEqual([true, false, false, false]);
  const cells = Array.from(coverage.cells.subarray(0, coverage.surfaceCount));
  expect(new Set(cells).size, 'one surface per cell').toBe(cells.length);
  // The random rays of `explore` add surfaces on all sides but leave their levels at 0.
  expect(cells.filter((cell) => coverage.levels[cell] === 0).length).toBeGreaterThan(cells.length / 2);

  // To the left.
  record(coverage, 0.3, Math.PI / 2);
  expect(isCovered()).toEqual([true, false, true, false]);
  expect(coverage.isFullTurn).toBe(false);
  expect(Array.from(coverage.directions.subarray(0, 10))).not.toContain(0);
  // The first sweep also looked to the right of -Z, which wraps around to the last three entries,
  // 33 to 35, so the range stops before them.
  expect(Array.from(coverage.directions.subarray(12, 33))).not.toContain(1);
  record(coverage, Math.PI / 2, 2 * Math.PI);
  expect(isCovered()).toEqual([true, true, true, true]);
  expect(coverage.isFullTurn).toBe(true);

  coverage.reset(EYES);
  expect(isCovered()).toEqual([false, false, false, false]);
  expect([coverage.surfaceCount, coverage.stepCount, coverage.isFullTurn]).toEqual([0, 0, false]);
});
