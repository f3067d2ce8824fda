// A program of its own, so that it can run without a JIT. Prints the cost of one frame as JSON.

import { lookingCamera } from '../src/editor/testing/gestures';
import { mountComposer } from '../src/editor/testing/mountComposer';
import { registerTestExtension } from '../src/editor/testing/registerTestExtension';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { MockSpaceInterface } from '../src/host/mocks/MockSpaceInterface';
import { MockSynchronizer } from '../src/host/mocks/MockSynchronizer';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import { HardwareInputs, LifecycleInputs, MasterProtocols, RealtimeSynchronizer } from '../src/runtime';
import { type Cost, time } from './Figure';
import { FRAME, FullSpace, ROUND, USERS } from './FullSpace';

const ROUNDS = 60;
const EXTENSIONS = Array.from({ length: 9 }, (_, i) => `idle-${i}`);
for (const name of EXTENSIONS) registerTestExtension(name, { showAvatarButton: true });

// The room is in this process, and the clock advances with the frames.
RealtimeSynchronizer.create = (_protocol, _allocator, _store, scene) =>
  new MockSynchronizer(scene, MasterProtocols.Automatic) as never;
let now = Date.now();
Date.now = () => now;

/** A user in Edit who shows an avatar. */
async function join() {
  const editor = await mountComposer({
    flags: { useQuorvel: true, editorExtensions: EXTENSIONS.join() },
    settings: { canEdit: true, editMode: true },
    space: new MockSpaceInterface({ roomName: 'full space' }),
  });
  (editor.controller.createUi().props as { enableAvatar(enabled: boolean): void }).enableAvatar(true);
  return editor;
}

const user = await join();
const peers = await Promise.all(Array.from({ length: USERS - 1 }, join));
const space = new FullSpace(user.scene, 0);

let json = '';
let jsonMs = 0;
const view = new NativeView({
  ...MockOXLView,
  updateView: async (_room: string, _materials: string, changes: string) => {
    json = changes;
  },
} as unknown as OxlView);
user.api.inputEmitter.on(LifecycleInputs.UI_UPDATE, () => {
  const start = performance.now();
  view.updateView(FRAME, { name: 'full space', scene: user.scene });
  jsonMs += performance.now() - start;
});

/** Everybody walks. Returns the time that the user's device took. */
function runFrame(frame: number): number {
  now += FRAME;
  const camera = lookingCamera([frame / 100, 2, 4], [0, 0, 0]);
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
  jsonMs = 0;
  for (let i = 0; i < ROUND; i++) ms += runFrame(round * ROUND + i);
  // The first half warms the code up and delivers the scene to the peers.
  if (round >= ROUNDS) rounds.push({ ms: ms / ROUND, jsonMs: jsonMs / ROUND });
}
const median = rounds.sort((a, b) => a.ms - b.ms)[ROUNDS / 2] ?? { ms: 0, jsonMs: 0 };
const states = JSON.parse(json);
const moved = Object.keys(states.jsonDelta.changed.TransformComponent).length;
const cost: Cost = {
  ms: median.ms,
  floorMs: time(() => JSON.stringify(states), 301),
  note: `${moved} entities moved; JSON for the native view ${median.jsonMs.toFixed(3)} ms`,
};
console.log(JSON.stringify(cost));
process.exit();
