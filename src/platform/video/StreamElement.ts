import { attachStream } from './attachStream';

/** A preloaded element that no player has claimed by then is released. */
const PRELOAD_LIFETIME_MS = 10_000;

/** A video element that loads its source from the moment it is created, in the document or not. */
export class StreamElement {
  private static preloaded: StreamElement | undefined;

  readonly video = Object.assign(document.createElement('video'), {
    playsInline: true,
    disablePictureInPicture: true,
    preload: 'auto',
  });
  onError: ((error: Error) => void) | undefined;
  private readonly detach: () => void;

  private constructor(private readonly uri: string) {
    this.video.style.cssText = 'width: 100%; height: 100%; pointer-events: none';
    this.detach = attachStream(this.video, uri, (error) => this.onError?.(error));
  }

  /** Starts loading a source for the next player that asks for it. */
  static preload(uri: string): void {
    StreamElement.preloaded?.release();
    const element = new StreamElement(uri);
    const discard = () => StreamElement.preloaded === element && element.release();
    element.onError = discard;
    setTimeout(discard, PRELOAD_LIFETIME_MS);
    StreamElement.preloaded = element;
  }

  /** Returns the preloaded element if it has this source, or else a new one. */
  static claim(uri: string): StreamElement {
    const { preloaded } = StreamElement;
    if (preloaded?.uri !== uri) return new StreamElement(uri);
    StreamElement.preloaded = undefined;
    return preloaded;
  }

  release(): void {
    if (StreamElement.preloaded === this) StreamElement.preloaded = undefined;
    this.detach();
    this.video.remove();
  }
}
