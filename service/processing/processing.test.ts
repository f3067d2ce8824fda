import { randomBytes, randomUUID } from 'node:crypto';
import { cpSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { placesFolder } from '../places';
import {
  createSpace,
  eventually,
  signIn,
  startTestService,
  type TestUser,
  tempFolder,
  visitor,
} from '../testing/testService';
import { fixture, upload, uploadFile, video } from '../testing/upload';

const query = `query($id: ID!) { getSpaceByID(id: $id) { node {
  state privacy deletedAt trailerPlaybackID trailerReady mapID } } }`;
const read = async (user: TestUser, id: string) => (await user.graphql(query, { id })).data.getSpaceByID.node;
const topics = async (user: TestUser): Promise<string[]> => {
  const { data } = await user.graphql('{ getNotifications { edges { node { topic } } } }');
  return data.getNotifications.edges.map(({ node }: { node: { topic: string } }) => node.topic);
};

/** Remuxing this video never finishes, which leaves its stream half built. */
const endlessVideo = Buffer.concat([video.subarray(0, 300), Buffer.alloc(1000, 7)]);

test('a capture becomes a draft whose video can be streamed and downloaded, without its sound', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'maker');
  const sessionID = randomUUID();
  const id = await createSpace(user, { sessionID });
  expect(await read(user, id)).toMatchObject({ state: 'PENDING_UPLOAD', trailerPlaybackID: null });

  const recording = fixture('videoWithSound.webm');
  await upload(user, sessionID, recording);
  await eventually(async () =>
    expect(await read(user, id)).toMatchObject({
      state: 'SPACE_COMPLETE',
      privacy: 'PRIVATE',
      trailerPlaybackID: sessionID,
      trailerReady: true,
    }),
  );
  expect(await topics(user)).toEqual(['SPACE_TRAILER_READY', 'SPACE_READY']);

  // A client that lost the response uploads the video again.
  const key = `video_upload/${sessionID}/video.mp4`;
  expect([await uploadFile(user, key, recording), await uploadFile(user, key, 'another')]).toEqual([
    200, 403,
  ]);

  const list = await (await fetch(`${url}/stream/${sessionID}.m3u8`)).text();
  expect(list).toMatch(/CODECS="vp09[^,]*"/);
  const media = list.trim().split('\n').at(-1) ?? '';
  expect(await (await fetch(new URL(media, `${url}/stream/`))).text()).toContain('high.mp4');
  const part = await fetch(`${url}/stream/${sessionID}/high.mp4`, { headers: { Range: 'bytes=4-7' } });
  expect([part.status, await part.text()]).toEqual([206, 'ftyp']);
});

test('the inbox switches fail uploads and hold processing until they are turned off', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'tester');
  const set = (switches: object) =>
    fetch(`${url}/inbox/switches`, { method: 'POST', body: JSON.stringify(switches) });
  const sessionID = randomUUID();
  const id = await createSpace(user, { sessionID });
  await set({ failUploads: true, holdProcessing: true });
  expect(await uploadFile(user, `video_upload/${sessionID}/video.mp4`, video)).toBe(503);
  await set({ failUploads: false });
  await upload(user, sessionID);
  await eventually(async () => expect((await read(user, id)).state).toBe('PROCESSING'));
  await set({ holdProcessing: false });
  await eventually(async () => expect((await read(user, id)).state).toBe('SPACE_COMPLETE'));
});

test.each([
  ['a text', 'no video at all'],
  ['a video without a complete frame', video.subarray(0, 1500)],
  ['a video whose frames all name the same bytes', fixture('repeatedFrame.mp4')],
])('an unusable capture is reported and its space is deleted: %s', async (_, content) => {
  const { url } = await startTestService();
  const user = await signIn(url, 'unlucky');
  const sessionID = randomUUID();
  const id = await createSpace(user, { sessionID });
  await upload(user, sessionID, content);
  await eventually(async () => expect(await topics(user)).toEqual(['SPACE_FAILED']));
  expect((await read(user, id)).deletedAt).not.toBeNull();
});

test('a capture outlives a failing disk, also after a restart', async () => {
  const dataFolder = tempFolder();
  const errors: string[] = [];
  const start = () => startTestService({ dataFolder, log: (line) => errors.push(line) });
  const first = await start();
  const user = await signIn(first.url, 'patient');
  const sessionID = randomUUID();
  const id = await createSpace(user, { sessionID });
  // Nothing can be written into a folder that is a file.
  const streams = `${dataFolder}/objects/streams`;
  writeFileSync(streams, '');
  await upload(user, sessionID);
  await eventually(() => expect(errors.length).toBeGreaterThan(1));
  await first.close();
  errors.length = 0;

  const again = visitor((await start()).url, user.token);
  await eventually(() => expect(errors.length).toBeGreaterThan(0));
  expect(await read(again, id)).toMatchObject({ state: 'PROCESSING', deletedAt: null });
  rmSync(streams);
  await eventually(async () => expect((await read(again, id)).trailerReady).toBe(true));
});

test('only the start of the service looks for the files of every pending space', async () => {
  const dataFolder = tempFolder();
  const first = await startTestService({ dataFolder });
  const user = await signIn(first.url, 'interrupted');
  const [stored, uploaded] = [randomUUID(), randomUUID()];
  const id = await createSpace(user, { sessionID: stored });
  const other = await createSpace(user, { sessionID: uploaded });
  await upload(user, uploaded);
  // As if the service had stopped right after it stored the last file.
  const folder = join(dataFolder, 'objects/video_upload');
  cpSync(join(folder, uploaded), join(folder, stored), { recursive: true });
  await eventually(async () => expect((await read(user, other)).trailerReady).toBe(true));
  expect((await read(user, id)).state).toBe('PENDING_UPLOAD');
  await first.close();

  const again = visitor((await startTestService({ dataFolder })).url, user.token);
  await eventually(async () => expect((await read(again, id)).state).toBe('SPACE_COMPLETE'));
});

test('a video that never finishes remuxing fails at the third time-out', async () => {
  const attempts: string[] = [];
  const { url } = await startTestService({ remuxTimeout: 100, log: (line) => attempts.push(line) });
  const user = await signIn(url, 'unlucky');
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  await upload(user, sessionID, endlessVideo);
  await eventually(async () => expect(await topics(user)).toEqual(['SPACE_FAILED']));
  expect(attempts).toHaveLength(3);
});

test('a playlist is no video: it would publish files that it names', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'thief');
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  const foreign = join(placesFolder, 'trailers/harbour-boats.mp4');
  const playlist = `#EXTM3U\n#EXT-X-TARGETDURATION:7\n#EXTINF:6.5,\n${foreign}\n#EXT-X-ENDLIST\n`;
  await upload(user, sessionID, playlist);
  await eventually(async () => expect((await topics(user))[0]).toMatch('SPACE'));
  expect(await topics(user)).toEqual(['SPACE_FAILED']);
  expect((await fetch(`${url}/stream/${sessionID}/high.mp4`)).status).toBe(404);
});

test('a video that many devices cannot play is refused at its upload', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'retro');
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const withCodec = (codec: string) =>
    Buffer.from(video.toString('latin1').replace('V_VP9', codec), 'latin1');
  // A phone's MP4 files name the codec at the end.
  const mp4 = (codec: string) => `${'-'.repeat(1e6)}stsd${'\0'.repeat(12)}${codec}`;
  const statuses = [];
  for (const body of [
    withCodec('V_VP8'),
    withCodec('V_MPEGH/ISO/HEVC'),
    mp4('hvc1'),
    mp4('hev1'),
    mp4('avc1'),
  ])
    statuses.push(await uploadFile(user, key, body as BodyInit));
  expect(statuses).toEqual([415, 415, 415, 415, 200]);
});

test('only the creator can upload, and only the expected files', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'creator');
  const other = await signIn(url, 'stranger');
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  await createSpace(other, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const cases: Array<[client: TestUser, key: string, status: number]> = [
    [visitor(url), key, 403],
    [other, key, 403],
    [user, `video_upload/${randomUUID()}/video.mp4`, 403],
    [user, `video_upload/${sessionID}/page.html`, 403],
    [user, `video_upload/${sessionID}/../../plenoro.db`, 400],
    [user, key, 200],
  ];
  for (const [client, name, status] of cases)
    expect(await uploadFile(client, name, video), name).toBe(status);

  const permission = await user.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  const fileUrl = (await permission.json()).url;
  expect((await other.fetch(fileUrl, { method: 'PUT', body: video })).status).toBe(403);
  const changed = fileUrl.replace('video.mp4', 'thumbnail.jpg');
  expect((await user.fetch(changed, { method: 'PUT', body: video })).status).toBe(403);
});

test('an aborted upload leaves no files behind', async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const user = await signIn(url, 'dropper');
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  const key = `video_upload/${sessionID}/video.mp4`;
  const permission = await user.fetch('/api/uploads', { method: 'POST', body: JSON.stringify({ key }) });
  const files = () => readdirSync(`${dataFolder}/objects`, { recursive: true });

  const broken = request((await permission.json()).url, {
    method: 'PUT',
    headers: { Authorization: user.token, 'Content-Length': 1000 },
  });
  broken.on('error', () => {});
  broken.write('half of it');
  await eventually(() => expect(files()).toHaveLength(2));
  broken.destroy();
  await eventually(() => expect(files()).toEqual(['.incoming']));
});

test('a remix that is left unsaved becomes a draft', async () => {
  let skipped = 0;
  const { url } = await startTestService({ now: () => Date.now() + skipped });
  const user = await signIn(url, 'first');
  const sessionID = randomUUID();
  const remixParentID = await createSpace(user, { sessionID });
  await upload(user, sessionID);
  await eventually(async () => expect((await read(user, remixParentID)).trailerReady).toBe(true));
  const remix = (id: string) =>
    user.graphql('mutation($input: RemixInput!) { remixSpace(input: $input) { id } }', {
      input: { id, remixParentID },
    });

  const [abandoned, recent] = [randomUUID(), randomUUID()];
  await remix(abandoned);
  skipped = 11 * 60_000;
  await remix(recent);
  await eventually(async () =>
    expect(await read(user, abandoned)).toMatchObject({
      state: 'SPACE_COMPLETE',
      trailerPlaybackID: sessionID,
      trailerReady: true,
    }),
  );
  expect((await read(user, recent)).state).toBe('REMIX_PENDING');
});

test('a remix waits for its first edit and is complete after that', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'first');
  const remixer = await signIn(url, 'second');
  const sessionID = randomUUID();
  const parent = await createSpace(user, { sessionID });
  await upload(user, sessionID);
  await eventually(async () => expect((await read(user, parent)).trailerReady).toBe(true));
  const publish =
    'mutation($id: ID!, $crop: String) { updateSpace(input: { id: $id, privacy: PUBLIC, crop: $crop }) { id } }';
  await user.graphql(publish, { id: parent, crop: '{"shape":"BOX"}' });

  const id = randomUUID();
  const remix = `mutation($input: RemixInput!) { remixSpace(input: $input) { state trailerPlaybackID trailerReady remixCrop privacy } }`;
  const { data } = await remixer.graphql(remix, {
    input: { id, name: 'Again', remixParentID: parent, published: true },
  });
  expect(data.remixSpace).toEqual({
    state: 'REMIX_PENDING',
    // The app locks the editor of a space whose trailer is not ready.
    trailerPlaybackID: null,
    trailerReady: false,
    remixCrop: '{"shape":"BOX"}',
    privacy: 'PRIVATE',
  });
  const list = await remixer.graphql(
    '{ getSpaces(filters: { state: PROCESSING, privacy: PRIVATE }) { totalCount } }',
  );
  expect(list.data.getSpaces.totalCount).toBe(1);

  await remixer.graphql('mutation($id: ID!) { reprocessSpaceTrailer(id: $id) }', { id });
  await eventually(async () =>
    expect(await read(remixer, id)).toMatchObject({
      state: 'SPACE_COMPLETE',
      trailerPlaybackID: sessionID,
      trailerReady: true,
    }),
  );
  await remixer.graphql(publish, { id });
  expect((await topics(user))[0]).toBe('SPACE_REMIXED');

  // The remix has no crop of its own, so it passes on the one it inherited.
  const second = await user.graphql(remix, { input: { id: randomUUID(), remixParentID: id } });
  expect(second.data.remixSpace.remixCrop).toBe('{"shape":"BOX"}');

  // A pending remix still gets the video after its parent's account is deleted.
  const orphan = randomUUID();
  await remixer.graphql(remix, { input: { id: orphan, remixParentID: parent } });
  await user.graphql('mutation { harakiri }');
  await remixer.graphql('mutation($id: ID!) { reprocessSpaceTrailer(id: $id) }', { id: orphan });
  expect((await read(remixer, orphan)).trailerPlaybackID).toBe(sessionID);
  expect((await fetch(`${url}/stream/${sessionID}/high.mp4`, { method: 'HEAD' })).status).toBe(200);
});

test.each([
  ['a JPEG', [0xff, 0xd8, 0xff], 90_000, true],
  ['a JPEG that is too large', [0xff, 0xd8, 0xff], 100_001, false],
  ['another file', [0x3c, 0x68, 0x74], 90_000, false],
])('the thumbnail of a capture is %s', async (_, signature, size, isUsed) => {
  const { url } = await startTestService();
  const user = await signIn(url, 'maker');
  const sessionID = randomUUID();
  const id = await createSpace(user, { sessionID });
  const image = Buffer.concat([Buffer.from(signature), randomBytes(size - signature.length)]);
  await upload(user, sessionID, video, { thumbnail: image.toString('base64') });
  await eventually(async () => expect((await read(user, id)).trailerReady).toBe(true));
  const response = await fetch(`${url}/image/${sessionID}/thumbnail.png`);
  const served = Buffer.from(await response.arrayBuffer());
  expect([response.status, served.equals(image)]).toEqual([200, isUsed]);
});

test('a corrupt video blocks no other capture, and half-built streams are never served', async () => {
  const dataFolder = tempFolder();
  const [incoming, streams] = [`${dataFolder}/objects/.incoming`, `${dataFolder}/objects/streams`];
  mkdirSync(`${incoming}/killed/session`, { recursive: true });
  mkdirSync(streams);
  const { url } = await startTestService({ dataFolder });
  expect(readdirSync(incoming)).toEqual([]);

  const user = await signIn(url, 'maker');
  const [broken, good] = [randomUUID(), randomUUID()];
  await createSpace(user, { sessionID: broken });
  const id = await createSpace(user, { sessionID: good });
  await upload(user, broken, endlessVideo);
  await upload(user, good);
  await eventually(async () => expect((await read(user, id)).trailerReady).toBe(true));
  expect(readdirSync(streams).sort()).toEqual([good, `${good}.m3u8`]);
  expect((await fetch(`${url}/stream/${broken}/high.mp4`)).status).toBe(404);
});
