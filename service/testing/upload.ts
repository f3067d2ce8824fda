import { readFileSync } from 'node:fs';
import { strToU8, zipSync } from 'fflate';
import type { TestUser } from './testService';

/** Reads a file of this folder. */
export const fixture = (name: string) => readFileSync(new URL(name, import.meta.url));

/** A one-second video as recorded by a browser. */
export const video = fixture('video.webm');

/** Uploads one capture file. Returns the status of the last request. */
export async function uploadFile(user: TestUser, key: string, body: BodyInit): Promise<number> {
  const permission = await user.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  if (!permission.ok) return permission.status;
  return (await user.fetch((await permission.json()).url, { method: 'PUT', body })).status;
}

/** Uploads a capture's sensor file and video. */
export async function upload(
  user: TestUser,
  sessionID: string,
  body: BodyInit = video,
  head: object = { place: 'courtyard' },
): Promise<void> {
  const archive = zipSync({ 'proto.prt': strToU8(`${JSON.stringify(head)}\n{"time":0}\n`) });
  await uploadFile(user, `video_upload/${sessionID}/sensor_capture_proto.dpb.zip`, archive as BodyInit);
  await uploadFile(user, `video_upload/${sessionID}/video.mp4`, body);
}
