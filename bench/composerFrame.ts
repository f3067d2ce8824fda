// A separate process, so that it can run without a JIT. Prints the cost of one frame as JSON.

import { createLookAtCamera } from '../src/editor/testing/gestures';
import { registerTestExtension } from '../src/editor/testing/registerTestExtension';
import { HardwareInputs } from '../src/runtime';
import { type Measurement, time } from './Benchmark';
import { FullSpace, ROUND, USERS } from './FullSpace';
import { advanceClock, joinRoom, mirrorToNativeView } from './room';

const ROUNDS = 60;
const EXTENSIONS = Array.from({ length: 9 }, (_, i) => `idle-${i}`);
for (const name of EXTENSIONS) registerTestExtension(name, { showAvatarButton: true });

/** Joins as a user in edit mode, with the avatar enabled. */
async function join() {
  const editor = await joinRoom(EXTENSIONS.join());
  (editor.controller.createUi().props as { enableAvatar(enabled: boolean): void }).enableAvatar(true);
  return editor;
}

const user = await join();
const peers = await Promise.all(Array.from({ length: USERS - 1 }, join));
const space = new FullSpace(user.scene, 0);

const output = mirrorToNativeView(user);

/** Moves every user. Returns the time spent on the measured user's device. */
function runFrame(frame: number): number {
  advanceClock();
  const camera = createLookAtCamera([frame / 100, 2, 4], [0, 0, 0]);
  for (const peer of peers) {
    peer.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
    peer.step();
  }
  const start = performance.now();
  user.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
  space.move();
  user.step();
  return performance.now() - start;
}

const rounds: { ms: number; jsonMs: number }[] = [];
for (let round = 0; round < 2 * ROUNDS; round++) {
  let ms = 0;
  output.ms = 0;
  for (let i = 0; i < ROUND; i++) ms += runFrame(round * ROUND + i);
  // The first half warms the code up and delivers the scene to the peers.
  if (round >= ROUNDS) rounds.push({ ms: ms / ROUND, jsonMs: output.ms / ROUND });
}
const median = rounds.sort((a, b) => a.ms - b.ms)[ROUNDS / 2] ?? { ms: 0, jsonMs: 0 };
const states = JSON.parse(output.json);
const moved = Object.keys(states.jsonDelta.changed.TransformComponent).length;
const measurement: Measurement = {
  ms: median.ms,
  baselineMs: time(() => JSON.stringify(states), 301),
  note: `${moved} entities moved; JSON for the native view ${median.jsonMs.toFixed(3)} ms`,
};
console.log(JSON.stringify(measurement));
process.exit();
