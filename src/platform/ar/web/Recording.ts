import type { PerspectiveCamera } from 'three';
import { files } from '#/platform/files';
import { gpuTier } from '#/renderer/gpuTier';
import type { SensorCapture } from '../types';
import { type DeviceCamera, drawImageCover } from './DeviceCamera';
import { canReadFrames, type VideoRecorder, WebCodecsRecorder } from './WebCodecsRecorder';

/**
 * In order of preference: every phone plays the first. Without a codec, MP4 may contain a VP9 that plays nowhere, and WebM
 * a VP8 that few phones play.
 */
const FORMATS = [
  'video/mp4;codecs=avc1.640028',
  'video/mp4;codecs=avc1.42E01F',
  'video/webm;codecs=vp9',
  'video/mp4',
];
const FRAMES_PER_SECOND = 30;
const KEYFRAMES_PER_SECOND = 4;
const SAVE_INTERVAL_MS = 1000;
const MAX_DATA_WAIT_MS = 30_000;
/** In bytes. A video file without a frame is smaller. */
const MIN_VIDEO_SIZE = 1000;

const withoutScheme = (path: string) => path.replace(/^file:\/\//, '');

/** A recording in progress. Writes its files incrementally, to survive a crash and bound memory use. */
export class Recording {
  private readonly recorder: VideoRecorder;
  private readonly canvas: CanvasRenderingContext2D | undefined;
  /** Settles when a recorder that starts asynchronously has begun. */
  private readonly started: Promise<void> | undefined;
  private readonly ended: Promise<void>;
  /** Settles when the files have been created. */
  readonly ready: Promise<unknown>;
  private writing: Promise<unknown>;
  private failure: unknown;
  private hasData = false;
  /** The start of the file until it holds a frame, so that an empty video stays an empty file. */
  private header = new Blob();
  private poses = '';
  private posesSavedAt = 0;
  private startedAt: number | undefined;
  private pausedAt: number | undefined;
  private nextKeyframe = 0;
  private drawnAt = Number.NEGATIVE_INFINITY;

  /**
   * `input`: a camera, or a place name, in which case frames come from `addFrame`. `onFailure` is called when the
   * recording cannot continue.
   */
  constructor(
    private readonly target: SensorCapture,
    input: Pick<DeviceCamera, 'stream' | 'thumbnail'> | string | undefined,
    private readonly onFailure: () => void,
  ) {
    let source: MediaStream;
    if (typeof input === 'object') {
      source = input.stream;
      this.poses = `${JSON.stringify({ thumbnail: input.thumbnail() })}\n`;
    } else {
      // Lets video processing look up what a real camera would have measured.
      this.poses = `${JSON.stringify({ place: input })}\n`;
      const canvas = document.createElement('canvas');
      // Record at a lower resolution without a GPU.
      const width = target.hd ? 1080 : gpuTier() > 0 ? 720 : 540;
      [canvas.width, canvas.height] = [width, (width * 16) / 9];
      this.canvas = canvas.getContext('2d', { alpha: false }) as CanvasRenderingContext2D;
      source = canvas.captureStream(FRAMES_PER_SECOND);
    }
    const bitsPerSecond = target.hd ? 10_000_000 : 5_000_000;
    // What `MediaRecorder` records of a camera after the phone is turned cannot be played.
    const formats = this.canvas || !canReadFrames() ? FORMATS : [];
    const mimeType = formats.find((format) => MediaRecorder.isTypeSupported(format));
    if (mimeType) {
      const options: MediaRecorderOptions & { videoKeyFrameIntervalDuration: number } = {
        mimeType,
        videoBitsPerSecond: bitsPerSecond,
        // MediaRecorder emits a chunk only at a keyframe.
        videoKeyFrameIntervalDuration: 2000,
      };
      const recorder = new MediaRecorder(source, options);
      recorder.start(SAVE_INTERVAL_MS);
      this.recorder = recorder;
    } else {
      const recorder = new WebCodecsRecorder(source, { framesPerSecond: FRAMES_PER_SECOND, bitsPerSecond });
      this.started = recorder.start();
      this.recorder = recorder;
    }
    this.ready = Promise.all([
      files.write(withoutScheme(target.videoURI), ''),
      files.write(withoutScheme(target.protoURI), ''),
      this.started,
    ]);
    this.writing = this.ready;
    this.ended = new Promise((resolve) => {
      this.recorder.onstop = () => resolve();
    });
    this.recorder.ondataavailable = ({ data }) => {
      if (this.hasData) {
        if (data.size) this.append(target.videoURI, data);
        return;
      }
      this.header = new Blob([this.header, data], { type: data.type });
      if (this.header.size < MIN_VIDEO_SIZE) return;
      this.hasData = true;
      this.append(target.videoURI, this.header);
    };
    this.recorder.onerror = ({ error }) => this.fail(error);
  }

  /** Whether the next frame is due; `time` in milliseconds. */
  wantsFrame(time: number): boolean {
    if (!this.canvas || time - this.drawnAt < 1000 / FRAMES_PER_SECOND - 4) return false;
    this.drawnAt = time;
    return true;
  }

  /** The canvas must have been rendered in the current task. */
  addFrame(frame: HTMLCanvasElement): void {
    if (this.canvas) drawImageCover(this.canvas, frame, frame.width, frame.height);
  }

  /** Pauses or resumes the video and the poses; `time` in seconds. */
  setPaused(isPaused: boolean, time: number): void {
    const { recorder, pausedAt = time } = this;
    if (recorder.state === 'inactive' || isPaused === (this.pausedAt !== undefined)) return;
    this.pausedAt = isPaused ? time : undefined;
    // The video skips the pause, and the times of the poses must match it.
    if (this.startedAt !== undefined) this.startedAt += time - pausedAt;
    if (recorder.state === 'recording' && isPaused) recorder.pause();
    if (recorder.state === 'paused' && !isPaused) recorder.resume();
  }

  /**
   * Records the camera pose as a JSON line (time, position, orientation); `time` in seconds. Returns true for a
   * keyframe.
   */
  addPose(time: number, { position: p, quaternion: q }: PerspectiveCamera): boolean {
    // The times of the poses are those of the video, which may start later.
    if (this.recorder.state !== 'recording') return false;
    this.startedAt ??= time;
    const isKeyframe = time >= this.nextKeyframe;
    // After a long frame, missed keyframes collapse into one.
    if (isKeyframe) this.nextKeyframe = Math.max(this.nextKeyframe, time - 0.1) + 1 / KEYFRAMES_PER_SECOND;
    const pose = [p.x, p.y, p.z, q.x, q.y, q.z, q.w].map((value) => value.toFixed(5)).join();
    const mark = isKeyframe ? ',"keyframe":true' : '';
    this.poses += `{"time":${(time - this.startedAt).toFixed(4)},"pose":[${pose}]${mark}}\n`;
    if (time - this.posesSavedAt > SAVE_INTERVAL_MS / 1000) {
      this.posesSavedAt = time;
      this.savePoses();
    }
    return isKeyframe;
  }

  /** Resolves when the files are complete; rejects if any write failed. */
  async stop(): Promise<void> {
    // Its error is that of `ready`.
    await this.started?.catch(() => {});
    await this.waitForData();
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    await this.ended;
    if (!this.hasData) this.failure ??= new Error('The camera produced no frames.');
    this.savePoses();
    await this.writing.catch(() => {});
    if (this.canvas) for (const track of this.recorder.stream.getTracks()) track.stop();
    if (this.failure) throw this.failure;
  }

  /** Stopping earlier would lose the first frames of a short video: a slow device takes seconds to encode them. */
  private async waitForData(): Promise<void> {
    const giveUpAt = performance.now() + MAX_DATA_WAIT_MS;
    const isExpected = () =>
      // A camera that was closed delivers no more frames.
      !this.hasData && this.recorder.state === 'recording' && this.recorder.stream.active;
    while (isExpected() && performance.now() < giveUpAt) {
      // A no-op draw makes the canvas emit its frame again.
      this.canvas?.drawImage(this.canvas.canvas, 0, 0, 1, 1, 0, 0, 1, 1);
      this.recorder.requestData();
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  }

  private savePoses(): void {
    if (this.poses) this.append(this.target.protoURI, this.poses);
    this.poses = '';
  }

  /** Writes nothing after a failed write, because a file with a gap would be unreadable. */
  private append(path: string, content: Blob | string): void {
    this.writing = this.writing.then(() => files.append(withoutScheme(path), content));
    this.writing.catch((error) => this.fail(error));
  }

  private fail(error: unknown): void {
    if (this.failure) return;
    this.failure = error ?? new Error('The recorder failed.');
    this.onFailure();
  }
}
