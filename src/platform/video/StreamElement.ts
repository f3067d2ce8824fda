import { attachStream } from './attachStream';

/** A video element that loads its source from the moment it is created, in the document or not. */
export class StreamElement {
  readonly video = Object.assign(document.createElement('video'), {
    playsInline: true,
    disablePictureInPicture: true,
    preload: 'auto',
  });
  onError: ((error: Error) => void) | undefined;
  private readonly detach: () => void;

  constructor(readonly uri: string) {
    this.video.style.cssText = 'width: 100%; height: 100%; pointer-events: none';
    this.detach = attachStream(this.video, uri, (error) => this.onError?.(error));
  }

  release(): void {
    this.detach();
    this.video.remove();
  }
}
