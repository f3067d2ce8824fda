import { readFileSync } from 'node:fs';
import { strToU8, zipSync } from 'fflate';
import type { Person } from './testService';

/** A video of one second, as a browser records it. */
export const video = readFileSync(new URL('./video.webm', import.meta.url));

/** Sends one file of a capture; answers the status of the last request. */
export async function send(person: Person, key: string, body: BodyInit): Promise<number> {
  const permission = await person.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  if (!permission.ok) return permission.status;
  return (await person.fetch((await permission.json()).url, { method: 'PUT', body })).status;
}

/** Sends the two files of a capture. */
export async function upload(person: Person, sessionID: string, body: BodyInit = video): Promise<void> {
  const archive = zipSync({ 'proto.prt': strToU8('{"place":"courtyard"}\n') });
  await send(person, `video_upload/${sessionID}/sensor_capture_proto.dpb.zip`, archive as BodyInit);
  await send(person, `video_upload/${sessionID}/video.mp4`, body);
}
