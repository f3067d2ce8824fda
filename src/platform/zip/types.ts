export interface ZipProgress {
  /** From 0 to 1. */
  progress: number;
  /** Of the archive. */
  filePath: string;
}

export interface Zip {
  /**
   * Packs one file into a new archive, and gives the archive's path. The memory it takes does not grow with the file.
   * When the signal aborts it rejects, and leaves the archive path untouched.
   */
  zip(sourceFile: string, archivePath: string, signal?: AbortSignal): Promise<string>;
  /** Subscribes to the progress of all archives. Returns an unsubscribe function. */
  onProgress(listener: (progress: ZipProgress) => void): () => void;
}
