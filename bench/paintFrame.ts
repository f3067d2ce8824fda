// A separate process, so that it can run without a JIT. Prints the cost of one painting frame as JSON.

import { registerExtension } from '../src/editor/manager/extensionRegistry';
import { createLookAtCamera, mouseEvent } from '../src/editor/testing/gestures';
import { PaintExtensionManifest } from '../src/extensions/content/paint/PaintExtensionManifest';
import {
  HardwareInputs,
  InstancedGeometryComponent,
  NativeEventInputs,
  nonNull,
  Vector2,
} from '../src/runtime';
import { type Measurement, timeInterleaved } from './Benchmark';
import { SEGMENTS } from './FullSpace';
import { advanceClock, joinRoom, mirrorToNativeView } from './room';

registerExtension(PaintExtensionManifest);
const user = await joinRoom('paint');
await joinRoom('paint');
const output = mirrorToNativeView(user);
const camera = createLookAtCamera([0, 1.6, 4], [0, 0, 0]);
const nativeBuffer = Buffer.alloc(1 << 20);
const velocity = new Vector2();

let bytes = 0;
/** Copies a string out of the engine, as passing it to native code does. Until then it may be an unflattened rope. */
function read(json: string): void {
  bytes = nativeBuffer.write(json, 'latin1');
}

let frames = 0;
/** The finger draws loops. Ends when the view has been called with the frame's JSON. */
function paintFrame(): void {
  frames++;
  advanceClock();
  const pointer = mouseEvent(camera, 0.6 * Math.cos(frames / 9), 0.6 * Math.sin(frames / 14));
  user.emit(NativeEventInputs.POINTER_MOVE, { ...pointer, velocity });
  user.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
  user.step();
}

user.manager.setFocus('paint');
user.emit(NativeEventInputs.POINTER_DOWN, mouseEvent(camera, 0.6, 0));
const stroke = nonNull(user.scene.tryGetFirstWithComponent(InstancedGeometryComponent));
const state = stroke.get(InstancedGeometryComponent).state();
while (state.transforms.length < SEGMENTS) paintFrame();

let baselineJson = '';
// Both sides end with a string that has not left the engine. The note adds the copy to native code to both: V8 maps
// fresh pages for every flat string over 128 KB, which dominates where page faults are slow.
const [frameMs = 0, copyMs = 0, baselineMs = 0, baselineCopyMs = 0] = timeInterleaved(
  [
    paintFrame,
    () => read(output.json),
    () => (baselineJson = JSON.stringify(state)),
    () => read(baselineJson),
  ],
  61,
);
const note = [
  `${SEGMENTS} to ${state.transforms.length} segments`,
  `copying ${(bytes / 1000).toFixed(0)} KB takes ${copyMs.toFixed(2)} ms`,
  `ratio with the copy on both sides ${((frameMs + copyMs) / (baselineMs + baselineCopyMs)).toFixed(2)}`,
].join('; ');
console.log(JSON.stringify({ ms: frameMs, baselineMs, note } satisfies Measurement));
process.exit();
