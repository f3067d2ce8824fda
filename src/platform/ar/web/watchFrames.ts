/** Inline worker source, so that the bundler does not transform it. */
const WORKER_SOURCE = `
onmessage = async ({ data: { frames, width, height, pause } }) => {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  const reader = frames.getReader();
  let due = 0;
  for (;;) {
    const { done, value: frame } = await reader.read();
    if (done) return;
    if (performance.now() >= due) {
      due = performance.now() + pause;
      const scale = Math.max(width / frame.displayWidth, height / frame.displayHeight);
      const [w, h] = [frame.displayWidth * scale, frame.displayHeight * scale];
      context.drawImage(frame, (width - w) / 2, (height - h) / 2, w, h);
      const { data } = context.getImageData(0, 0, width, height);
      postMessage(data, [data.buffer]);
    }
    frame.close();
  }
};`;

export interface WatchOptions {
  width: number;
  height: number;
  /** Interval between frames, in milliseconds. */
  pause: number;
}

/**
 * Delivers downscaled camera frames as pixels. Readback can exceed a display frame, so it runs in a worker. Returns a
 * stop function, or undefined if unsupported.
 */
export function watchFrames(
  track: MediaStreamTrack | undefined,
  options: WatchOptions,
  onPixels: (pixels: Uint8ClampedArray) => void,
): (() => void) | undefined {
  if (!track || !('MediaStreamTrackProcessor' in globalThis)) return undefined;
  const url = URL.createObjectURL(new Blob([WORKER_SOURCE], { type: 'text/javascript' }));
  const worker = new Worker(url);
  worker.onmessage = ({ data }) => onPixels(data);
  const { readable: frames } = new MediaStreamTrackProcessor({ track: track as MediaStreamVideoTrack });
  worker.postMessage({ ...options, frames }, [frames]);
  return () => {
    worker.terminate();
    URL.revokeObjectURL(url);
  };
}
