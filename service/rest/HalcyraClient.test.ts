import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { HttpError } from '#/runtime/errors/HttpError';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { places } from '../places';
import { createSpace, signIn, startTestService, type TestUser, until, visitor } from '../testing/testService';
import { upload } from '../testing/upload';

const clientOf = (url: string, { token }: TestUser): HalcyraClient => {
  const client: HalcyraClient = HalcyraClient.create(`${url}/api/`, {
    before: async () => client.registerHeaders({ Authorization: token }),
  });
  return client;
};
const status = (code: number) => expect.objectContaining({ constructor: HttpError, status: code });

test('blobs round-trip unchanged, subject to access rights', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'owner');
  const [owner, guest] = [clientOf(url, user), clientOf(url, visitor(url))];
  const space = await createSpace(user, { privacy: 'PERSONAL' });

  const key = `space_${space}_composer`;
  expect(await owner.getLayerInstanceBlob('composer', key)).toBeUndefined();
  await expect(owner.getLayerInstanceBlob('composer', 'no space')).rejects.toEqual(status(404));
  const value = `{"a/b?": "ü \\ud800 \u0000 \ud800"}\r\n${'x'.repeat(5e6)}`;
  await owner.updateOrCreateLayerInstanceBlob('composer', key, value);
  expect((await guest.getLayerInstanceBlob('composer', key))?.value === value).toBe(true);
  await expect(guest.updateOrCreateLayerInstanceBlob('composer', key, '')).rejects.toEqual(status(403));

  await owner.deleteLayerInstanceBlob('composer', key);
  await expect(owner.deleteLayerInstanceBlob('composer', key)).rejects.toEqual(status(404));

  await owner.updateOrCreateLayerInstanceBlob('a/b', 'c?d/../e%2f', 'odd names');
  expect(await owner.getLayerInstanceBlob('a/b', 'c?d/../e%2f')).toEqual({ value: 'odd names' });
});

test('an uploaded profile photo is served immediately', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'pictured');
  const image = Buffer.from('ffd8ffe000104a464946', 'hex');
  const asset = { name: 'image', description: 'uploaded image', type: 'base64' };
  const client = clientOf(url, user);
  const { s3_key } = await client.createAsset({ ...asset, asset: image.toString('base64') });
  expect(Buffer.from(await (await fetch(s3_key)).arrayBuffer())).toEqual(image);
  await expect(client.createAsset({ ...asset, asset: btoa('<script>') })).rejects.toEqual(status(400));

  const update = 'mutation($input: UserInput) { userUpdate(input: $input) { node { profileUrl } } }';
  const { data } = await user.graphql(update, { input: { profileUrl: s3_key } });
  expect(data.userUpdate.node).toEqual({ profileUrl: s3_key });
});

test.runIf(places.length > 0)('a processed capture exposes its map files', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'mapper');
  const client = clientOf(url, user);
  const sessionID = randomUUID();
  await createSpace(user, { sessionID });
  expect(await client.getMap(sessionID)).toBeUndefined();
  await upload(user, sessionID);
  const { mapID } = await until(() => client.getMap(sessionID));

  const attachments = await client.getExploreAttachments(mapID);
  expect(await client.getMapLifecycle(mapID)).toEqual(Object.keys(attachments));
  const fileUrls = [...Object.values(attachments), await client.getMapSkysphereTextureURL(mapID)];
  for (const fileUrl of fileUrls) expect((await fetch(fileUrl)).status, fileUrl).toBe(200);
  const mesh = await (await fetch(attachments['low-poly-mesh'] ?? '')).text();
  expect(mesh.slice(0, 3)).toBe('ply');
  expect((await client.getFramesForMap(mapID))[0]).toEqual({
    x: expect.any(Number),
    y: expect.any(Number),
    z: expect.any(Number),
  });
});
