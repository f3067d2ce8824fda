export interface ZipProgress {
  /** From 0 to 1. */
  progress: number;
  /** The archive's path. */
  filePath: string;
}

export interface Zip {
  /**
   * Compresses one file into a new archive in constant memory, and resolves to the archive's path. On abort it
   * rejects and leaves that path untouched.
   */
  zip(sourceFile: string, archivePath: string, signal?: AbortSignal): Promise<string>;
  /** Subscribes to the progress of all archives. Returns an unsubscribe function. */
  onProgress(listener: (progress: ZipProgress) => void): () => void;
}
