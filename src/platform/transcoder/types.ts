export interface Transcoder {
  /** Converts a video file in place if most phones could not play it. Reports progress as a fraction. */
  makePlayable(path: string, onProgress: (fraction: number) => void, signal: AbortSignal): Promise<void>;
}
