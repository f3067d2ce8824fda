import { randomUUID } from 'node:crypto';
import { readdirSync } from 'node:fs';
import { request } from 'node:http';
import { expect, test } from 'vitest';
import {
  createSpace,
  eventually,
  newFolder,
  type Person,
  signIn,
  startTestService,
  visitor,
} from '../testing/testService';
import { send, upload, video } from '../testing/upload';

const query = `query($id: ID!) { getSpaceByID(id: $id) { node {
  state privacy deletedAt trailerPlaybackID trailerReady mapID } } }`;
const read = async (person: Person, id: string) => (await person.ask(query, { id })).data.getSpaceByID.node;
const topics = async (person: Person): Promise<string[]> => {
  const { data } = await person.ask('{ getNotifications { edges { node { topic } } } }');
  return data.getNotifications.edges.map(({ node }: { node: { topic: string } }) => node.topic);
};

test('a capture becomes a draft whose video can be streamed and downloaded', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'maker');
  const sessionID = randomUUID();
  const id = await createSpace(person, { sessionID });
  expect(await read(person, id)).toMatchObject({ state: 'PENDING_UPLOAD', trailerPlaybackID: null });

  await upload(person, sessionID);
  await eventually(async () =>
    expect(await read(person, id)).toMatchObject({
      state: 'SPACE_COMPLETE',
      privacy: 'PRIVATE',
      trailerPlaybackID: sessionID,
      trailerReady: true,
    }),
  );
  expect(await topics(person)).toEqual(['SPACE_TRAILER_READY', 'SPACE_READY']);

  // Whoever missed the answer sends the video again.
  const key = `video_upload/${sessionID}/video.mp4`;
  expect([await send(person, key, video), await send(person, key, 'another')]).toEqual([200, 403]);

  const list = await (await fetch(`${url}/stream/${sessionID}.m3u8`)).text();
  const media = list.trim().split('\n').at(-1) ?? '';
  expect(await (await fetch(new URL(media, `${url}/stream/`))).text()).toContain('high.mp4');
  const part = await fetch(`${url}/stream/${sessionID}/high.mp4`, { headers: { Range: 'bytes=4-7' } });
  expect([part.status, await part.text()]).toEqual([206, 'ftyp']);
});

test('a capture that cannot be used is reported, and leaves the lists', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'unlucky');
  const sessionID = randomUUID();
  const id = await createSpace(person, { sessionID });
  await upload(person, sessionID, 'no video at all');
  await eventually(async () => expect(await topics(person)).toEqual(['SPACE_FAILED']));
  expect((await read(person, id)).deletedAt).not.toBeNull();
});

test('a video that cannot be read to its end holds up nobody else', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'patient');
  const [broken, good] = [randomUUID(), randomUUID()];
  await createSpace(person, { sessionID: broken });
  const id = await createSpace(person, { sessionID: good });
  await upload(person, broken, Buffer.concat([video.subarray(0, 300), Buffer.alloc(1000, 7)]));
  await upload(person, good);
  await eventually(async () => expect((await read(person, id)).trailerReady).toBe(true));
});

test('only the creator sends files, and only those that the space waits for', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'creator');
  const other = await signIn(url, 'stranger');
  const sessionID = randomUUID();
  await createSpace(person, { sessionID });
  await createSpace(other, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const cases: Array<[who: Person, key: string, status: number]> = [
    [visitor(url), key, 403],
    [other, key, 403],
    [person, `video_upload/${randomUUID()}/video.mp4`, 403],
    [person, `video_upload/${sessionID}/page.html`, 403],
    [person, `video_upload/${sessionID}/../../plenoro.db`, 400],
    [person, key, 200],
  ];
  for (const [who, name, status] of cases) expect(await send(who, name, video), name).toBe(status);

  const permission = await person.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  const address = (await permission.json()).url;
  expect((await other.fetch(address, { method: 'PUT', body: video })).status).toBe(403);
  const changed = address.replace('video.mp4', 'thumbnail.jpg');
  expect((await person.fetch(changed, { method: 'PUT', body: video })).status).toBe(403);
});

test('an upload that breaks off leaves nothing behind', async () => {
  const dataFolder = newFolder();
  const { url } = await startTestService({ dataFolder });
  const person = await signIn(url, 'dropper');
  const sessionID = randomUUID();
  await createSpace(person, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const permission = await person.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  const files = () => readdirSync(`${dataFolder}/objects`, { recursive: true });

  const broken = request((await permission.json()).url, {
    method: 'PUT',
    headers: { Authorization: person.token, 'Content-Length': 1000 },
  });
  broken.on('error', () => {});
  broken.write('half of it');
  await eventually(() => expect(files()).toHaveLength(2));
  broken.destroy();
  await eventually(() => expect(files()).toEqual(['.incoming']));
});

test('a remix waits for its first edit and is complete after that', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'first');
  const remixer = await signIn(url, 'second');
  const sessionID = randomUUID();
  const parent = await createSpace(person, { sessionID });
  await upload(person, sessionID);
  await eventually(async () => expect((await read(person, parent)).trailerReady).toBe(true));
  const publish =
    'mutation($id: ID!, $crop: String) { updateSpace(input: { id: $id, privacy: PUBLIC, crop: $crop }) { id } }';
  await person.ask(publish, { id: parent, crop: '{"shape":"BOX"}' });

  const id = randomUUID();
  const remix = `mutation($input: RemixInput!) { remixSpace(input: $input) { state trailerReady remixCrop privacy } }`;
  const { data } = await remixer.ask(remix, {
    input: { id, name: 'Again', remixParentID: parent, published: true },
  });
  expect(data.remixSpace).toEqual({
    state: 'REMIX_PENDING',
    trailerReady: false,
    remixCrop: '{"shape":"BOX"}',
    privacy: 'PRIVATE',
  });
  const list = await remixer.ask(
    '{ getSpaces(filters: { state: PROCESSING, privacy: PRIVATE }) { totalCount } }',
  );
  expect(list.data.getSpaces.totalCount).toBe(1);

  await remixer.ask('mutation($id: ID!) { reprocessSpaceTrailer(id: $id) }', { id });
  await eventually(async () =>
    expect(await read(remixer, id)).toMatchObject({ state: 'SPACE_COMPLETE', trailerReady: true }),
  );
  await remixer.ask(publish, { id });
  expect((await topics(person))[0]).toBe('SPACE_REMIXED');
});
