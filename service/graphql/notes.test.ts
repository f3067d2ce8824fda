import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import { createSpace, signIn, startTestService, visitor } from '../testing/testService';

const NOTE = 'id name body location { position { x } } media { id name downloadUrl uploadUrl }';

test('a note keeps its images, and only its author or the owner can change it', async () => {
  const { url } = await startTestService();
  const owner = await signIn(url, 'owner');
  const guest = await signIn(url, 'guest');
  const spaceID = await createSpace(owner, { privacy: 'PERSONAL' });
  const point = { x: 1, y: 2, z: 3 };
  const input = {
    id: randomUUID(),
    spaceID,
    name: 'A note',
    body: '',
    location: { position: point, cameraPosition: point, cameraOrientation: point },
    media: [],
  };
  const create = `mutation($input: SpatialNoteInput!) { createSpatialNote(input: $input) { ${NOTE} } }`;
  const update = `mutation($input: SpatialNoteUpdate!) { updateSpatialNote(input: $input) { ${NOTE} } }`;
  await owner.graphql(create, { input: { ...input, id: randomUUID(), name: 'An older one' } });
  await guest.graphql(create, { input });

  const media = [randomUUID(), randomUUID()].map((id) => ({ id, name: '', type: 'IMAGE' }));
  const { data } = await guest.graphql(update, { input: { id: input.id, name: null, media } });
  const note = data.updateSpatialNote;
  expect(note).toMatchObject({ name: null, body: '', location: { position: { x: 1 } } });
  expect(note.media.map(({ id }: { id: string }) => id)).toEqual(media.map(({ id }) => id));

  const [{ uploadUrl, downloadUrl }] = note.media;
  const image = 'data:image/jpeg;base64,AAAA';
  expect((await fetch(uploadUrl.replace(/.$/, '_'), { method: 'PUT', body: image })).status).toBe(403);
  await fetch(uploadUrl, { method: 'PUT', body: image });
  await guest.graphql(update, { input: { id: input.id, media: media.slice(0, 1) } });
  expect(await (await fetch(downloadUrl)).text()).toBe(image);

  const read = `query($id: ID!) { getSpaceByID(id: $id) { node { spatialNotes(first: 50) {
    totalCount edges { node { name media { id uploadUrl } } } } } } }`;
  const seen = await visitor(url).graphql(read, { id: spaceID });
  expect(seen.data.getSpaceByID.node.spatialNotes).toEqual({
    totalCount: 2,
    edges: [
      { node: { name: null, media: [{ id: media[0]?.id, uploadUrl: null }] } },
      { node: { name: 'An older one', media: [] } },
    ],
  });

  const remove = 'mutation($id: ID!) { deleteSpatialNote(id: $id) }';
  const stranger = await signIn(url, 'stranger');
  expect((await stranger.graphql(remove, { id: input.id })).errors?.[0]?.errorType).toBe('AUTHORIZATION');
  expect((await owner.graphql(remove, { id: input.id })).data).toEqual({ deleteSpatialNote: true });
  expect((await fetch(downloadUrl)).status).toBe(404);
});

test("notes have the editor's limits", async () => {
  const { url } = await startTestService();
  const owner = await signIn(url, 'owner');
  const spaceID = await createSpace(owner);
  const query = 'mutation($input: SpatialNoteInput!) { createSpatialNote(input: $input) { id } }';
  const canCreate = async (note: object = {}) =>
    !(await owner.graphql(query, { input: { id: randomUUID(), spaceID, ...note } })).errors;
  const longest = { id: randomUUID(), name: 'x'.repeat(255), body: '語'.repeat(65_535) };
  expect(await canCreate({ name: `${longest.name}x` })).toBe(false);
  expect(await canCreate({ body: `${longest.body}x` })).toBe(false);
  expect(await canCreate(longest)).toBe(true);
  for (let count = 2; count <= 51; count++) expect(await canCreate(), `note ${count}`).toBe(count <= 50);
  // A retry of an existing note is not a 51st note.
  expect(await canCreate(longest)).toBe(true);
});
