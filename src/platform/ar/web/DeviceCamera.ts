import { watchFrames } from './watchFrames';

/** The longer side of a thumbnail. */
const THUMBNAIL_SIZE = 960;
/** In characters. */
const MAX_THUMBNAIL_LENGTH = 100_000;

/** Size of the downscaled frame used to sample colours and detail. */
const WIDTH = 48;
const HEIGHT = 64;
const SAMPLES_PER_SECOND = 6;

const ERROR_MESSAGES: Readonly<Record<string, string>> = {
  NotAllowedError: 'The camera was not allowed. Allow it for this page in the settings of the browser.',
  NotReadableError: 'The camera is in use by another program.',
};

/** The device's own camera, shown behind the 3D view. */
export class DeviceCamera {
  private readonly context: CanvasRenderingContext2D;
  private pixels: Uint8ClampedArray = new Uint8ClampedArray(WIDTH * HEIGHT * 4);
  private sampledAt = 0;
  private readonly stopWatching: (() => void) | undefined;

  private constructor(
    readonly stream: MediaStream,
    readonly video: HTMLVideoElement,
  ) {
    const canvas = document.createElement('canvas');
    canvas.width = WIDTH;
    canvas.height = HEIGHT;
    this.context = canvas.getContext('2d', { willReadFrequently: true }) as CanvasRenderingContext2D;
    const options = { width: WIDTH, height: HEIGHT, pause: 1000 / SAMPLES_PER_SECOND };
    this.stopWatching = watchFrames(stream.getVideoTracks()[0], options, (pixels) => {
      this.pixels = pixels;
    });
  }

  /** Resolves to undefined without a camera; rejects when access is denied. */
  static async open(): Promise<DeviceCamera | undefined> {
    if (!navigator.mediaDevices?.getUserMedia) return undefined;
    let stream: MediaStream;
    try {
      stream = await navigator.mediaDevices.getUserMedia({
        audio: false,
        video: {
          facingMode: { ideal: 'environment' },
          width: { ideal: 1920 },
          height: { ideal: 1080 },
          frameRate: { ideal: 30 },
        },
      });
    } catch (error) {
      const name = error instanceof Error ? error.name : '';
      if (name === 'NotFoundError' || name === 'OverconstrainedError') return undefined;
      throw new Error(ERROR_MESSAGES[name] ?? 'The camera could not be started.', { cause: error });
    }
    const video = document.createElement('video');
    Object.assign(video, {
      srcObject: stream,
      muted: true,
      playsInline: true,
      disablePictureInPicture: true,
    });
    Object.assign(video.style, {
      position: 'absolute',
      inset: '0',
      width: '100%',
      height: '100%',
      objectFit: 'cover',
      transition: 'filter 250ms',
    });
    await video.play().catch(() => {});
    return new DeviceCamera(stream, video);
  }

  onEnd(listener: () => void): void {
    this.stream.getVideoTracks()[0]?.addEventListener('ended', listener);
  }

  /**
   * `listener` is called when another app takes the camera, which then delivers black frames, and gives it back. It is
   * called immediately if another app already has the camera.
   */
  onMute(listener: (isMuted: boolean) => void): void {
    const [track] = this.stream.getVideoTracks();
    track?.addEventListener('mute', () => listener(true));
    track?.addEventListener('unmute', () => listener(false));
    if (track?.muted) listener(true);
  }

  /** Samples the camera frame a few times per second. */
  sample(time: number): void {
    if (this.stopWatching || time - this.sampledAt < 1 / SAMPLES_PER_SECOND) return;
    this.sampledAt = time;
    drawImageCover(this.context, this.video, this.video.videoWidth, this.video.videoHeight);
    this.pixels = this.context.getImageData(0, 0, WIDTH, HEIGHT).data;
  }

  /** The colour at a point of the view, from -1 to 1 with y up. */
  colorAt(x: number, y: number): ArrayLike<number> {
    const offset = this.index(x, y);
    return this.pixels.subarray(offset, offset + 3);
  }

  /** Local image contrast around a point, from 0 to 1: AR detects corners and edges. */
  detailAt(x: number, y: number): number {
    const center = this.index(x, y);
    const right = this.index(x + 2.2 / WIDTH, y);
    const below = this.index(x, y - 2.2 / HEIGHT);
    let change = 0;
    for (let i = 0; i < 3; i++) {
      const value = this.pixels[center + i] as number;
      change += Math.abs(value - (this.pixels[right + i] as number));
      change += Math.abs(value - (this.pixels[below + i] as number));
    }
    return change / (6 * 255);
  }

  /** From 0, black, to 1. */
  brightness(): number {
    let sum = 0;
    for (let i = 0; i < this.pixels.length; i += 16) sum += this.pixels[i + 1] as number;
    return sum / (this.pixels.length / 16) / 255;
  }

  /** The current frame as a base64-encoded JPEG, or undefined if there is none yet. */
  thumbnail(): string | undefined {
    const { videoWidth, videoHeight } = this.video;
    if (!videoWidth) return undefined;
    const canvas = document.createElement('canvas');
    const scale = Math.min(1, THUMBNAIL_SIZE / Math.max(videoWidth, videoHeight));
    [canvas.width, canvas.height] = [videoWidth * scale, videoHeight * scale];
    canvas.getContext('2d')?.drawImage(this.video, 0, 0, canvas.width, canvas.height);
    for (const quality of [0.8, 0.6, 0.4, 0.2]) {
      const [, image] = canvas.toDataURL('image/jpeg', quality).split(',');
      if (image && image.length <= MAX_THUMBNAIL_LENGTH) return image;
    }
    return undefined;
  }

  close(): void {
    this.stopWatching?.();
    for (const track of this.stream.getTracks()) track.stop();
    this.video.srcObject = null;
    this.video.remove();
  }

  private index(x: number, y: number): number {
    const column = Math.min(WIDTH - 1, Math.max(0, Math.floor(((x + 1) / 2) * WIDTH)));
    const row = Math.min(HEIGHT - 1, Math.max(0, Math.floor(((1 - y) / 2) * HEIGHT)));
    return (row * WIDTH + column) * 4;
  }
}

/** Draws an image centered and cropped to cover the canvas. */
export function drawImageCover(
  context: CanvasRenderingContext2D,
  image: CanvasImageSource,
  width: number,
  height: number,
): void {
  const { canvas } = context;
  if (!width || !height) return;
  const scale = Math.max(canvas.width / width, canvas.height / height);
  const [w, h] = [width * scale, height * scale];
  context.drawImage(image, (canvas.width - w) / 2, (canvas.height - h) / 2, w, h);
}
