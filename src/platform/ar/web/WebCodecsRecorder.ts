import type { Output, VideoSample } from 'mediabunny';
import { keepLoading } from '#/loading/keepLoading';

/** What a recording needs of a `MediaRecorder`. */
export interface VideoRecorder
  extends Pick<MediaRecorder, 'state' | 'stream' | 'stop' | 'pause' | 'resume' | 'requestData'> {
  ondataavailable: ((event: BlobEvent) => void) | null;
  onstop: ((event: Event) => void) | null;
  onerror: ((event: ErrorEvent) => void) | null;
}

/** Whether the browser provides the frames of a camera one by one. */
export const canReadFrames = () => 'MediaStreamTrackProcessor' in globalThis;

const loadLibrary = () => import('#/platform/videoLibrary');

/** Downloads what recording a camera needs, so that it can start without a delay or a connection. */
export function preloadRecorder(): void {
  if (canReadFrames()) keepLoading(loadLibrary);
}

/**
 * Records H.264 or VP9 in the size of the first frame. Unlike `MediaRecorder`, it can record a phone that is turned, and
 * it also works where `MediaRecorder` offers only VP8, which most phones cannot play.
 */
export class WebCodecsRecorder implements VideoRecorder {
  state: RecordingState = 'inactive';
  ondataavailable: VideoRecorder['ondataavailable'] = null;
  onstop: VideoRecorder['onstop'] = null;
  onerror: VideoRecorder['onerror'] = null;
  private output: Output | undefined;
  private pausedAt = 0;
  /** The time that the video leaves out, before its first frame and in pauses, in seconds. */
  private skippedTime: number | undefined;
  private latestTimestamp = Number.NEGATIVE_INFINITY;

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
    this.pausedAt = performance.now();
    this.state = 'paused';
  }

  resume(): void {
    if (this.skippedTime !== undefined) this.skippedTime += (performance.now() - this.pausedAt) / 1000;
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
    const media = await loadLibrary();
    const { framesPerSecond, bitsPerSecond } = this.options;
    const [track] = this.stream.getVideoTracks() as MediaStreamVideoTrack[];
    const { width, height } = track?.getSettings() ?? {};
    const quality = new media.Quality({ bitrate: bitsPerSecond });
    const codec = await media.getFirstEncodableVideoCodec(['avc', 'vp9'], { width, height, quality });
    if (!track || !codec) throw new Error('This browser cannot record a video that phones can play.');

    const source = new media.MediaStreamVideoTrackSource(
      track,
      {
        codec,
        quality,
        keyFrameInterval: 1,
        // The size changes when a phone is turned.
        sizeChangeBehavior: 'contain',
        transform: { process: (frame) => this.skipPauses(frame) },
      },
      // Without a frame rate, each frame is recorded once, at its own time. Not every browser can do that.
      { frameRate: canReadFrames() ? null : framesPerSecond },
    );
    source.errorPromise.catch((error) => this.fail(error));
    const write = (data: Uint8Array<ArrayBuffer>) => {
      this.ondataavailable?.(
        new BlobEvent('dataavailable', { data: new Blob([data], { type: 'video/mp4' }) }),
      );
    };
    this.output = new media.Output({
      format: new media.Mp4OutputFormat({ fastStart: 'fragmented', minimumFragmentDuration: 1 }),
      target: new media.AppendOnlyStreamTarget(new WritableStream({ write })),
    });
    this.output.addVideoTrack(source);
    await this.output.start();
  }

  /** The library's own pauses last only as long as frames arrive, which a camera may stop delivering. */
  private skipPauses(frame: VideoSample): VideoSample | null {
    if (this.state === 'paused') return null;
    this.skippedTime ??= frame.timestamp;
    const timestamp = frame.timestamp - this.skippedTime;
    if (timestamp <= this.latestTimestamp) return null;
    this.latestTimestamp = timestamp;
    frame.setTimestamp(timestamp);
    return frame;
  }

  /** Ends the recording at once: after an error, `finalize` may never settle. */
  private fail(error: unknown): void {
    this.state = 'inactive';
    this.onerror?.(new ErrorEvent('error', { error }));
    this.onstop?.(new Event('stop'));
    this.output?.cancel().catch(() => {});
  }
}
