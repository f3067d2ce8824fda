/** In place of a file of its own, which the bundler would change: it runs as it stands. */
const WORK = `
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

export interface SmallPictures {
  width: number;
  height: number;
  /** Between two of them, in milliseconds. */
  pause: number;
}

/**
 * Gives small copies of a camera's pictures as their pixels. To read a picture back can take longer than a frame of the
 * display, so that is done in another thread; where a browser cannot, nothing is answered. The answer ends it.
 */
export function watchFrames(
  track: MediaStreamTrack | undefined,
  pictures: SmallPictures,
  onPixels: (pixels: Uint8ClampedArray) => void,
): (() => void) | undefined {
  if (!track || !('MediaStreamTrackProcessor' in globalThis)) return undefined;
  const address = URL.createObjectURL(new Blob([WORK], { type: 'text/javascript' }));
  const worker = new Worker(address);
  worker.onmessage = ({ data }) => onPixels(data);
  const { readable: frames } = new MediaStreamTrackProcessor({ track: track as MediaStreamVideoTrack });
  worker.postMessage({ ...pictures, frames }, [frames]);
  return () => {
    worker.terminate();
    URL.revokeObjectURL(address);
  };
}
