import { afterEach, expect, test, vi } from 'vitest';
import { files } from '#/platform/files';
import { Recording } from './Recording';
import { WebCodecsRecorder } from './WebCodecsRecorder';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('a recording that is stopped while its encoder still loads ends with its first frames', async () => {
  vi.stubGlobal('MediaRecorder', { isTypeSupported: () => false });
  let load = () => {};
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  vi.spyOn(WebCodecsRecorder.prototype, 'start').mockImplementation(async function (this: WebCodecsRecorder) {
    await loaded;
    this.state = 'recording';
    this.ondataavailable?.({ data: new Blob(['x'.repeat(1000)]) } as BlobEvent);
  });
  vi.spyOn(WebCodecsRecorder.prototype, 'stop').mockImplementation(function (this: WebCodecsRecorder) {
    this.state = 'inactive';
    this.onstop?.(new Event('stop'));
  });
  const videoURI = `${files.documents}/short/video.mp4`;
  const target = { videoURI, protoURI: `${files.documents}/short/poses`, hd: false };
  const recording = new Recording(target as never, {} as MediaStream, () => {});
  const stopped = recording.stop();
  await new Promise((resolve) => setTimeout(resolve));
  load();
  await stopped;
  expect(await files.size(videoURI)).toBe(1000);
});
