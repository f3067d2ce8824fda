/** The app's own files. Paths are absolute and begin with one of the two folders; folders have no slash at the end. */
export interface Files {
  /** What a user made. Kept until the app deletes it. */
  readonly documents: string;
  /** What can be fetched again. The device may delete it. */
  readonly caches: string;
  exists(path: string): Promise<boolean>;
  /** The names of what lies directly in a folder; a missing folder is an empty one. */
  list(folder: string): Promise<string[]>;
  /** Makes a folder and those above it. */
  makeFolder(path: string): Promise<void>;
  /** In bytes. Fails for a missing file. */
  size(path: string): Promise<number>;
  /** Deletes a file, or a folder with all that it holds. Fails when nothing is there. */
  remove(path: string): Promise<void>;
  /** Moves a file into place, over one that may be there. */
  move(from: string, to: string): Promise<void>;
  read(path: string): Promise<Blob>;
  readText(path: string): Promise<string>;
  readBase64(path: string): Promise<string>;
  write(path: string, content: string | Uint8Array | Blob): Promise<void>;
  /** Adds to the end of a file, at the cost of what is added. */
  append(path: string, content: string | Uint8Array | Blob): Promise<void>;
  /** Downloads a URL to a file. A non-2xx response rejects and leaves no file. */
  download(url: string, to: string): Promise<void>;
  /** Uploads a file with PUT and reports progress as a fraction. Rejects on a non-2xx response. */
  upload(
    path: string,
    url: string,
    headers: Record<string, string>,
    onProgress: (fraction: number) => void,
    signal?: AbortSignal,
  ): Promise<void>;
  /** A URL for the file that an image, video or request can load. */
  url(path: string): Promise<string>;
  /** Bytes that can still be written. */
  freeSpace(): Promise<number>;
}
