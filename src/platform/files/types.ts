/** The app's file system. Paths are absolute, under `documents` or `caches`, without a trailing slash. */
export interface Files {
  /** User data. Kept until the app deletes it. */
  readonly documents: string;
  /** Data that can be downloaded again. The system may delete it. */
  readonly caches: string;
  exists(path: string): Promise<boolean>;
  /** The names of a folder's direct children; empty for a missing folder. */
  list(folder: string): Promise<string[]>;
  /** Creates a folder and its parents. */
  makeFolder(path: string): Promise<void>;
  /** In bytes. Rejects for a missing file. */
  size(path: string): Promise<number>;
  /** Deletes a file, or a folder recursively. Rejects if the path does not exist. */
  remove(path: string): Promise<void>;
  /** Moves a file, overwriting the destination. */
  move(from: string, to: string): Promise<void>;
  /** Reads a file, or its first `length` bytes. */
  read(path: string, length?: number): Promise<Blob>;
  readText(path: string): Promise<string>;
  readBase64(path: string): Promise<string>;
  write(path: string, content: string | Uint8Array | Blob): Promise<void>;
  /** Appends to a file without rewriting it. */
  append(path: string, content: string | Uint8Array | Blob): Promise<void>;
  /** Downloads a URL to a file. A non-2xx response rejects and leaves no file. */
  download(url: string, to: string): Promise<void>;
  /** Uploads a file with PUT and reports progress as a fraction. On a non-2xx response, the error has its `status`. */
  upload(
    path: string,
    url: string,
    headers: Record<string, string>,
    onProgress: (fraction: number) => void,
    signal?: AbortSignal,
  ): Promise<void>;
  /** A URL for the file that an image, video or request can load. */
  url(path: string): Promise<string>;
  /** Asks the system to keep the documents of an app that is not used for long. */
  persist(): Promise<void>;
  /** Bytes that can still be written. */
  freeSpace(): Promise<number>;
}
