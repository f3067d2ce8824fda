// A separate process, so that it can run without a JIT. Prints the cost of one frame with 50 notes as JSON.

import { createLookAtCamera } from '../src/editor/testing/gestures';
import { NotesConstants } from '../src/extensions/notes/NotesConstants';
import { mountNotes } from '../src/extensions/notes/testing/mountNotes';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import { HardwareInputs, LifecycleInputs, Vector3 } from '../src/runtime';
import { type Measurement, time } from './Benchmark';
import { FRAME_MS } from './FullSpace';

const isMoving = process.argv.includes('moving');
const { api, scene, notes, addNote, arrive, emit, step } = await mountNotes();
for (let i = 0; i < NotesConstants.MAX_NOTES; i++) addNote(new Vector3((i % 10) - 5, 1, -i / 10));
notes.noteManager.setCurrentNoteByOrder(0);
arrive();

let json = '{}';
let changedFrames = 0;
const view = new NativeView({
  ...MockOXLView,
  updateView: async (_room: string, _materials: string, changes: string) => {
    json = changes;
  },
} as unknown as OxlView);
api.inputEmitter.on(LifecycleInputs.UI_UPDATE, () => {
  if (scene.hasAnyDirtiness()) changedFrames++;
  view.updateView(FRAME_MS, { name: 'notes', scene });
});

const cameras = [0, 0.1].map((x) => createLookAtCamera([x, 2, 4], [0, 0, 0]));
let frames = 0;
const ms = time(() => {
  frames++;
  emit(HardwareInputs.VIEWPORT_UPDATED, cameras[isMoving ? frames % 2 : 0]);
  step();
}, 501);
if (!isMoving && changedFrames > 0) throw new Error('A still camera changed the scene');

const states = JSON.parse(json);
const measurement: Measurement = {
  ms,
  baselineMs: isMoving ? time(() => JSON.stringify(states), 301) : undefined,
  note: `${changedFrames} of ${frames} frames changed the scene`,
};
console.log(JSON.stringify(measurement));
process.exit();
