import { StreamElement } from './StreamElement';

/** Bounds how long the player may cover an app that never claims or closes it. */
const LIFETIME_MS = 20_000;

/** Bounds how long the app waits for the stream to start. */
const HEAD_START_MS = 400;

/** Plays a muted stream over the page while the app starts, until a `Player` takes its element over. */
export class EarlyPlayer {
  private readonly cover = document.createElement('div');
  private stream: StreamElement | undefined;
  private onSettled: (() => void) | undefined;
  private isMoving = false;

  /** The video fills the window but for these pixels. */
  constructor({ top, bottom }: { top: number; bottom: number }) {
    this.cover.style.cssText = `position: fixed; inset: 0; z-index: 1; padding: ${top}px 0 ${bottom}px; background: #000`;
    globalThis.__earlyPlayer = this;
    setTimeout(() => this.close(), LIFETIME_MS);
  }

  /** Does nothing once closed. */
  play(uri: string): void {
    if (globalThis.__earlyPlayer !== this) return;
    this.stream = new StreamElement(uri);
    this.stream.onError = () => this.close();
    const video = Object.assign(this.stream.video, { muted: true, loop: true });
    video.style.objectFit = 'cover';
    // The app's loading screen stays visible until there is a frame.
    this.cover.hidden = true;
    video.addEventListener('loadeddata', () => this.cover.removeAttribute('hidden'), { once: true });
    const onFrame: VideoFrameRequestCallback = (_, { presentedFrames }) => {
      this.isMoving = presentedFrames > 1;
      if (this.isMoving) this.onSettled?.();
      else video.requestVideoFrameCallback(onFrame);
    };
    video.requestVideoFrameCallback?.(onFrame);
    this.cover.append(video);
    document.body.append(this.cover);
    video.play().catch(() => this.close());
  }

  /**
   * Resolves once the video moves, this player closes or the head start is over. Loading a stream takes many turns
   * of the main thread, so one that competes with the app's start-up plays no sooner than the app's own.
   */
  headStart(): Promise<void> {
    return new Promise((resolve) => {
      // In a task of its own, so that the current frame is painted first.
      this.onSettled = () => setTimeout(resolve);
      setTimeout(resolve, this.isMoving ? 0 : HEAD_START_MS);
    });
  }

  /** Closes this player. Returns its element, still playing, if it has this source. */
  claim(uri: string): StreamElement | undefined {
    const stream = this.stream?.uri === uri ? this.stream : undefined;
    if (stream) {
      this.stream = undefined;
      stream.video.loop = false;
    }
    this.close();
    return stream;
  }

  close(): void {
    globalThis.__earlyPlayer = undefined;
    this.stream?.release();
    this.stream = undefined;
    this.cover.remove();
    this.onSettled?.();
  }
}
