/*
 * Runs `Recording` against a simulated encoder and reads back the files it wrote. A helper
 * replaces the start and stop of `WebCodecsRecorder`, so each test chooses the chunks and when
 * they arrive. Stopping flushes pending writes, so the tests await it before reading.
 */
import { PerspectiveCamera } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { files } from '#/platform/files';
import { Recording } from './Recording';
import { WebCodecsRecorder } from './WebCodecsRecorder';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

let recordings = 0;

/** Starts a recording whose encoder is ready when `loaded` resolves, and then emits these chunks. */
function record(chunks: string[], loaded = Promise.resolve()) {
  // With no supported format, `Recording` falls through to `WebCodecsRecorder`.
  vi.stubGlobal('MediaRecorder', { isTypeSupported: () => false });
  vi.spyOn(WebCodecsRecorder.prototype, 'start').mockImplementation(async function (this: WebCodecsRecorder) {
    // Even a resolved promise defers the chunks until the constructor has set `ondataavailable`;
    // otherwise `?.` would drop them silently.
    await loaded;
    this.state = 'recording';
    for (const chunk of chunks) this.ondataavailable?.({ data: new Blob([chunk]) } as BlobEvent);
  });
  vi.spyOn(WebCodecsRecorder.prototype, 'stop').mockImplementation(function (this: WebCodecsRecorder) {
    this.state = 'inactive';
    // `Recording.stop` waits for this event and would hang without it.
    this.onstop?.(new Event('stop'));
  });
  const folder = `${files.documents}/recording-${++recordings}`;
  const [videoURI, protoURI] = [`${folder}/video.mp4`, `${folder}/proto.prt`];
  const camera = { stream: {} as MediaStream, thumbnail: () => 'image' };
  const recording = new Recording({ videoURI, protoURI, hd: false }, camera, () => {});
  return { recording, videoURI, protoURI };
}

test('a recording that is stopped while its encoder still loads ends with its first frames', async () => {
  let load = () => {};
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  const { recording, videoURI } = record(['x'.repeat(1000)], loaded);
  const stopped = recording.stop();
  // Lets `stop` run until it waits for the encoder, before that has started.
  await new Promise((resolve) => setTimeout(resolve));
  load();
  await stopped;
  expect(await files.size(videoURI)).toBe(1000);
});

test('a video keeps a header that comes before its first frame', async () => {
  // The 6-byte header is held back until the next chunk brings the total to 1206, past the
  // 1000-byte minimum; both are then written together.
  const chunks = ['header', 'frames'.repeat(200), 'more'];
  const { recording, videoURI } = record(chunks);
  await recording.stop();
  expect(await files.readText(videoURI)).toBe(chunks.join(''));
});

test('the poses start with the thumbnail, and match the video after an interruption', async () => {
  const { recording, protoURI } = record(['x'.repeat(1000)]);
  await recording.ready;
  const camera = new PerspectiveCamera();
  // The pause from 12 to 19 moves the start from 10 to 17, so 19 and 20 become 2 and 3. The
  // repeated pause at 17 changes nothing.
  for (const [time, isPaused] of [
    [10, false],
    [11, false],
    [12, true],
    [17, true],
    [19, false],
    [20, false],
  ] as const) {
    recording.setPaused(isPaused, time);
    recording.addPose(time, camera);
  }
  await recording.stop();
  const [head, ...poses] = (await files.readText(protoURI))
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line));
  expect(head).toEqual({ thumbnail: 'image' });
  expect(poses.map(({ time }) => time)).toEqual([0, 1, 2, 3]);
});
