import type { MediaStreamVideoTrackSource, Output } from 'mediabunny';

/** What a recording needs of a `MediaRecorder`. */
export interface VideoRecorder
  extends Pick<MediaRecorder, 'state' | 'stream' | 'stop' | 'pause' | 'resume' | 'requestData'> {
  ondataavailable: ((event: BlobEvent) => void) | null;
  onstop: ((event: Event) => void) | null;
  onerror: ((event: ErrorEvent) => void) | null;
}

/** Records H.264 or VP9 where the browser's `MediaRecorder` offers only VP8, which most phones cannot play. */
export class WebCodecsRecorder implements VideoRecorder {
  state: RecordingState = 'inactive';
  ondataavailable: VideoRecorder['ondataavailable'] = null;
  onstop: VideoRecorder['onstop'] = null;
  onerror: VideoRecorder['onerror'] = null;
  private output: Output | undefined;
  private source: MediaStreamVideoTrackSource | undefined;

  constructor(
    readonly stream: MediaStream,
    private readonly options: { framesPerSecond: number; bitsPerSecond: number },
  ) {}

  /** Resolves when the recording has begun. Data follows once per second. */
  async start(): Promise<void> {
    try {
      await this.begin();
      this.state = 'recording';
    } catch (error) {
      this.onstop?.(new Event('stop'));
      throw error;
    }
  }

  pause(): void {
    this.source?.pause();
    this.state = 'paused';
  }

  resume(): void {
    this.source?.resume();
    this.state = 'recording';
  }

  /** No-op: what has not been written yet follows when the recording stops. */
  requestData(): void {}

  stop(): void {
    this.state = 'inactive';
    this.output
      ?.finalize()
      .catch((error) => this.fail(error))
      .then(() => this.onstop?.(new Event('stop')));
  }

  private async begin(): Promise<void> {
    const media = await import('mediabunny');
    const { framesPerSecond, bitsPerSecond } = this.options;
    const [track] = this.stream.getVideoTracks() as MediaStreamVideoTrack[];
    const { width, height } = track?.getSettings() ?? {};
    const quality = new media.Quality({ bitrate: bitsPerSecond });
    const codec = await media.getFirstEncodableVideoCodec(['avc', 'vp9'], { width, height, quality });
    if (!track || !codec) throw new Error('This browser cannot record a video that phones can play.');

    this.source = new media.MediaStreamVideoTrackSource(
      track,
      // The size changes when a phone is turned.
      { codec, quality, keyFrameInterval: 1, sizeChangeBehavior: 'contain' },
      { frameRate: framesPerSecond, timestampBase: 'zero' },
    );
    this.source.errorPromise.catch((error) => this.fail(error));
    const write = (data: Uint8Array<ArrayBuffer>) => {
      this.ondataavailable?.(
        new BlobEvent('dataavailable', { data: new Blob([data], { type: 'video/mp4' }) }),
      );
    };
    this.output = new media.Output({
      format: new media.Mp4OutputFormat({ fastStart: 'fragmented', minimumFragmentDuration: 1 }),
      target: new media.AppendOnlyStreamTarget(new WritableStream({ write })),
    });
    this.output.addVideoTrack(this.source);
    await this.output.start();
  }

  /** Ends the recording at once: after an error, `finalize` may never settle. */
  private fail(error: unknown): void {
    this.state = 'inactive';
    this.onerror?.(new ErrorEvent('error', { error }));
    this.onstop?.(new Event('stop'));
    this.output?.cancel().catch(() => {});
  }
}
