import { createReadStream } from 'node:fs';
import { strFromU8, Unzip, UnzipInflate } from 'fflate';
import type { ObjectStore } from '../objects/ObjectStore';
import { makeStream, UnusableCapture } from './makeStream';

export interface Capture {
  /** The sample place that was recorded, if any. */
  place?: string;
}

const SENSOR_FILES = ['sensor_capture_proto.dpb.zip', 'sensor_capture_proto.zip'];
/** The files of a capture that can be uploaded. The thumbnail is optional. */
const FILES = new Set([...SENSOR_FILES, 'video.mp4', 'thumbnail.jpg']);

/** Uploaded capture files, by upload session ID. */
export class Captures {
  constructor(
    private readonly objects: ObjectStore,
    /** The time that remuxing a small video may take, in milliseconds. */
    private readonly remuxTimeout: number,
  ) {}

  static key = (session: string, name: string): string => `video_upload/${session}/${name}`;

  /** Returns the session ID of a capture file's key, or undefined for any other key. */
  static sessionOf(key: string): string | undefined {
    const [folder, session, name, ...rest] = key.split('/');
    return folder === 'video_upload' && name && FILES.has(name) && rest.length === 0 ? session : undefined;
  }

  isComplete(session: string): boolean {
    return this.sensorFile(session) !== undefined && this.has(session, 'video.mp4');
  }

  /** Reads the sensor file and remuxes the video for streaming. Throws `UnusableCapture` if either is unreadable. */
  async read(session: string, signal: AbortSignal): Promise<Capture> {
    const sensor = this.sensorFile(session);
    if (!sensor || !this.has(session, 'video.mp4')) throw new UnusableCapture('A file is missing.');
    const { place, thumbnail } = await readSensorFile(this.path(session, sensor));
    // The playlist is moved last, so that it never refers to missing segments.
    await this.objects.writeFolder('streams', [session, `${session}.m3u8`], (folder) =>
      makeStream(this.path(session, 'video.mp4'), folder, session, signal, this.remuxTimeout),
    );
    if (thumbnail) await this.objects.write(Captures.key(session, 'thumbnail.jpg'), [thumbnail]);
    return { place };
  }

  /** Deletes a capture's files and its stream. */
  remove(session: string): void {
    for (const key of [`video_upload/${session}`, `streams/${session}`, `streams/${session}.m3u8`]) {
      this.objects.remove(key);
    }
  }

  has(session: string, name: string): boolean {
    return this.objects.has(Captures.key(session, name));
  }

  path(session: string, name: string): string {
    return this.objects.path(Captures.key(session, name));
  }

  private sensorFile(session: string): string | undefined {
    return SENSOR_FILES.find((name) => this.has(session, name));
  }
}

/** In bytes. */
const MAX_THUMBNAIL_SIZE = 100_000;
/** In characters: room for a thumbnail in base64. */
const MAX_HEAD_LENGTH = 150_000;

/** The first line of a browser's capture. Phones write a binary format. */
function parseHead(line: string): Record<string, unknown> {
  try {
    return Object(JSON.parse(line));
  } catch {
    return {};
  }
}

function decodeThumbnail(base64: unknown): Buffer | undefined {
  const image = Buffer.from(typeof base64 === 'string' ? base64 : '', 'base64');
  const isJpeg = image.toString('hex', 0, 3) === 'ffd8ff';
  return isJpeg && image.length <= MAX_THUMBNAIL_SIZE ? image : undefined;
}

/** The archive holds one file. Only its first line is decompressed, whatever the file's size. */
async function readSensorFile(path: string): Promise<Capture & { thumbnail?: Buffer }> {
  let head = '';
  let isRead = false;
  const archive = new Unzip((file) => {
    file.ondata = (error, data, isLast) => {
      if (error) throw error;
      head += strFromU8(data.subarray(0, MAX_HEAD_LENGTH), true);
      isRead ||= isLast || head.includes('\n') || head.length >= MAX_HEAD_LENGTH;
    };
    if (!isRead) file.start();
  });
  archive.register(UnzipInflate);
  for await (const chunk of createReadStream(path)) {
    try {
      archive.push(chunk);
    } catch (error) {
      throw new UnusableCapture(`The sensor file cannot be read: ${String(error)}`);
    }
    if (isRead) break;
  }
  if (!isRead) throw new UnusableCapture('The sensor file cannot be read.');
  const { place, thumbnail } = parseHead(head.split('\n', 1)[0] ?? '');
  return { place: typeof place === 'string' ? place : undefined, thumbnail: decodeThumbnail(thumbnail) };
}
