import { createReadStream } from 'node:fs';
import { strFromU8, Unzip, UnzipInflate } from 'fflate';
import type { ObjectStore } from '../objects/ObjectStore';
import { makeStream } from './makeStream';

export interface Capture {
  /** The sample place that was filmed, when it was one. */
  place?: string;
}

const SENSOR_FILES = ['sensor_capture_proto.dpb.zip', 'sensor_capture_proto.zip'];
/** What the app uploads for a capture, and a picture of its first moment from those that can make one. */
const FILES = new Set([...SENSOR_FILES, 'video.mp4', 'thumbnail.jpg']);

/** The uploaded files of captures, by the ids of their upload sessions. */
export class Captures {
  constructor(private readonly objects: ObjectStore) {}

  static key = (session: string, name: string): string => `video_upload/${session}/${name}`;

  /** The session that a key belongs to, when it is the key of a capture's file. */
  static sessionOf(key: string): string | undefined {
    const [folder, session, name, ...rest] = key.split('/');
    return folder === 'video_upload' && name && FILES.has(name) && rest.length === 0 ? session : undefined;
  }

  isComplete(session: string | null): boolean {
    return session !== null && this.sensorFile(session) !== undefined && this.has(session, 'video.mp4');
  }

  /** Looks into the files and makes the video ready to be streamed. Fails when they cannot be used. */
  async read(session: string, stopped: AbortSignal): Promise<Capture> {
    const sensor = this.sensorFile(session);
    if (!sensor) throw new Error('The sensor file is missing.');
    const capture = await readSensorFile(this.path(session, sensor));
    await makeStream(this.path(session, 'video.mp4'), this.objects.path('streams'), session, stopped);
    return capture;
  }

  /** Deletes the files of a capture and the video made from them. */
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

const BEGINNING = 500;

/**
 * The archive holds one file. In a browser that is lines of JSON, and the first may name the place. Nothing else of it
 * is unpacked, however much there is.
 */
async function readSensorFile(path: string): Promise<Capture> {
  let beginning = '';
  let isRead = false;
  const archive = new Unzip((file) => {
    file.ondata = (error, data, isLast) => {
      if (error) throw error;
      beginning += strFromU8(data.subarray(0, BEGINNING));
      isRead ||= isLast || beginning.length >= BEGINNING;
    };
    if (!isRead) file.start();
  });
  archive.register(UnzipInflate);
  for await (const chunk of createReadStream(path)) {
    archive.push(chunk);
    if (isRead) break;
  }
  if (!isRead) throw new Error('The sensor file cannot be read.');
  const place = /"place":"([\w-]+)"/.exec(beginning)?.[1];
  return place ? { place } : {};
}
