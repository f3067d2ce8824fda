import { randomUUID } from 'node:crypto';
import { expect, test } from 'vitest';
import {
  createSpace,
  eventually,
  type Person,
  signIn,
  startTestService,
  visitor,
} from '../testing/testService';
import { upload } from '../testing/upload';

const COMMENT =
  'mutation($input: CommentInput!) { commentCreate(input: $input) { id node { id } userErrors { message } } }';
const comment = async (person: Person, objectID: string, text: string): Promise<string> => {
  const id = randomUUID();
  await person.ask(COMMENT, { input: { id, objectID, target: 'SPACE', text } });
  return id;
};

/** A space that has been captured, processed and given a privacy. */
async function publish(creator: Person, privacy: string, input: object = {}): Promise<string> {
  const sessionID = randomUUID();
  const id = await createSpace(creator, { sessionID, ...input });
  await upload(creator, sessionID);
  await eventually(async () => {
    const { data } = await creator.ask(
      'query($id: ID!) { getSpaceByID(id: $id) { node { trailerReady } } }',
      { id },
    );
    expect(data.getSpaceByID.node.trailerReady).toBe(true);
  });
  await creator.ask('mutation($input: SpaceUpdate!) { updateSpace(input: $input) { id } }', {
    input: { id, privacy },
  });
  return id;
}

test('who may see and change what', async () => {
  const { url } = await startTestService();
  const owner = await signIn(url, 'owner');
  const other = await signIn(url, 'other');
  const nobody = visitor(url);
  const spaces: Record<string, string> = {};
  for (const privacy of ['PUBLIC', 'PERSONAL', 'PRIVATE']) spaces[privacy] = await publish(owner, privacy);

  const open = 'query($id: ID!) { getSpaceByID(id: $id) { id } }';
  const rename = 'mutation($id: ID!) { updateSpace(input: { id: $id, name: "New" }) { id } }';
  const renderAgain = 'mutation($id: ID!) { reprocessSpaceTrailer(id: $id) }';
  const remove = 'mutation($id: ID!) { spaceDelete(id: $id) { id } }';
  const like = `mutation($id: ID!) { likeCreate(input: { id: "${randomUUID()}", target: SPACE, objectID: $id }) { id } }`;
  const cases: Array<[who: Person, what: string, privacy: string, refusal: string | undefined]> = [
    [nobody, open, 'PUBLIC', undefined],
    [nobody, open, 'PERSONAL', undefined],
    [nobody, open, 'PRIVATE', 'VALIDATION'],
    [other, open, 'PRIVATE', 'VALIDATION'],
    [owner, open, 'PRIVATE', undefined],
    [nobody, like, 'PUBLIC', 'AUTHORIZATION'],
    [other, like, 'PRIVATE', 'VALIDATION'],
    [other, like, 'PUBLIC', undefined],
    [other, rename, 'PUBLIC', 'AUTHORIZATION'],
    [other, rename, 'PRIVATE', 'VALIDATION'],
    [other, renderAgain, 'PUBLIC', 'AUTHORIZATION'],
    [other, remove, 'PUBLIC', 'AUTHORIZATION'],
    [owner, rename, 'PUBLIC', undefined],
    [owner, remove, 'PUBLIC', undefined],
  ];
  for (const [who, what, privacy, refusal] of cases) {
    const { errors } = await who.ask(what, { id: spaces[privacy] });
    expect(errors?.[0]?.errorType, `${who.id} ${privacy} ${what}`).toBe(refusal);
  }

  const list = 'query($filters: SpaceFilters!) { getSpaces(filters: $filters) { totalCount } }';
  const counts: Array<[who: Person, filters: object, count: number]> = [
    [owner, { privacy: 'PRIVATE' }, 1],
    [other, { privacy: 'PRIVATE' }, 0],
    [owner, { creatorID: owner.id }, 2],
    [other, { creatorID: owner.id }, 0],
    [other, { creatorID: owner.id, privacy: 'PERSONAL' }, 0],
  ];
  for (const [who, filters, count] of counts) {
    const { data } = await who.ask(list, { filters });
    expect(data.getSpaces.totalCount, `${who.id} ${JSON.stringify(filters)}`).toBe(count);
  }

  const facts =
    'query($ids: [ID!]) { getUsers(filters: { ids: $ids }) { edges { node { username email } } } }';
  const seenBy = async (who: Person) =>
    (await who.ask(facts, { ids: [owner.id] })).data.getUsers.edges[0].node;
  expect(await seenBy(owner)).toEqual({ username: 'owner', email: 'owner@example.com' });
  expect(await seenBy(other)).toEqual({ username: 'owner', email: null });
});

test('a list can be read on while records come and go', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'writer');
  const space = await createSpace(person);
  const ids: string[] = [];
  for (let i = 0; i < 6; i++) ids.unshift(await comment(person, space, `Comment ${i}`));

  const query = `query($id: ID!, $after: String) { getSpaceByID(id: $id) { node {
    comments(first: 2, after: $after) { totalCount edges { cursor node { id } } pageInfo { hasNextPage } } } } }`;
  const page = async (after?: string) => {
    const { data } = await person.ask(query, { id: space, after });
    return data.getSpaceByID.node.comments;
  };
  const idsOf = (list: { edges: Array<{ node: { id: string } }> }) => list.edges.map(({ node }) => node.id);

  const first = await page('');
  expect(first).toMatchObject({ totalCount: 6, pageInfo: { hasNextPage: true } });
  // One comes in front, and the one that the cursor belongs to goes.
  await comment(person, space, 'Newer');
  await person.ask('mutation($id: ID!) { commentDelete(id: $id) { id } }', { id: ids[1] });
  const second = await page(first.edges[1].cursor);
  expect([...idsOf(first), ...idsOf(second)]).toEqual(ids.slice(0, 4));
  expect(idsOf(await page('3'))).toEqual(ids.slice(4));
  expect((await person.ask(query, { id: space, after: 'nonsense' })).errors?.[0]?.errorType).toBe(
    'VALIDATION',
  );
});

test('the same request twice makes one record', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'twice');
  const space = await createSpace(person);
  const like = 'mutation($input: LikeInput) { likeCreate(input: $input) { id userErrors { message } } }';
  const input = { id: randomUUID(), target: 'SPACE', objectID: space };
  const first = await person.ask(like, { input });
  expect(first.data.likeCreate).toEqual({ id: input.id, userErrors: null });
  expect(await person.ask(like, { input: { ...input, id: randomUUID() } })).toEqual(first);
  const { data } = await person.ask(
    'query($id: ID!) { getSpaceByID(id: $id) { node { myLikeID likes { totalCount } } } }',
    {
      id: space,
    },
  );
  expect(data.getSpaceByID.node).toEqual({ myLikeID: input.id, likes: { totalCount: 1 } });
});

test('people hear of what concerns them', async () => {
  const { url } = await startTestService();
  const owner = await signIn(url, 'owner');
  const fan = await signIn(url, 'fan');
  const follow = 'mutation($input: SubscriptionInput!) { subscriptionCreate(input: $input) { id } }';
  const quiet = await signIn(url, 'quiet');
  const old = await publish(quiet, 'PUBLIC');
  for (const { id } of [owner, quiet]) {
    await fan.ask(follow, { input: { id: randomUUID(), target: 'USER', objectID: id } });
  }
  const space = await publish(owner, 'PUBLIC');
  // Neither is news to a follower: a change of what has long been public, and what stands under a draft.
  await quiet.ask('mutation($id: ID!) { updateSpace(input: { id: $id, name: "New" }) { id } }', { id: old });
  await comment(quiet, await createSpace(quiet), 'Not yet for @fan');
  await comment(fan, space, 'Hello @owner and @nobody, hello @fan');

  const query = `{ getNotifications(filters: { read: false }) { totalCount edges { node { topic from { username }
    item { ... on Mention { object { ... on Comment { text } } } } } } } }`;
  const topics = async (who: Person) =>
    (await who.ask(query)).data.getNotifications.edges.map(
      ({ node }: { node: { topic: string } }) => node.topic,
    );
  expect((await topics(owner)).sort()).toEqual([
    'COMMENT_MENTION_CREATED',
    'SPACE_COMMENTED',
    'SPACE_READY',
    'SPACE_TRAILER_READY',
    'USER_FOLLOWED',
  ]);
  expect(await topics(fan)).toEqual(['SPACE_PUBLISHED']);

  await owner.ask('mutation { setNotificationsRead(filters: {}) { id status } }');
  expect(await topics(owner)).toEqual([]);
  expect(await topics(fan)).toHaveLength(1);
});

test('a user name is taken once, and null clears only what may be empty', async () => {
  const { url } = await startTestService();
  await signIn(url, 'Taken');
  const person = await signIn(url, 'free');
  const update = `mutation($input: UserInput) { userUpdate(input: $input) {
    node { username lastName announcementAcknowledgedDate } userErrors { field message } } }`;
  const change = async (input: object) => (await person.ask(update, { input })).data.userUpdate;
  expect(await change({ username: 'taken' })).toEqual({
    node: null,
    userErrors: [{ field: 'username', message: 'unique constraint error' }],
  });
  await change({ firstName: 'Åsa', lastName: 'Something' });
  const { data: found } = await person.ask(
    '{ userSearch(filters: { text: "åsa s" }) { edges { node { username } } } }',
  );
  expect(found.userSearch.edges).toEqual([{ node: { username: 'free' } }]);
  expect(await change({ lastName: null, announcementAcknowledgedDate: '2026-03-01 07:30' })).toEqual({
    node: { username: 'free', lastName: null, announcementAcknowledgedDate: '2026-03-01T07:30:00.000Z' },
    userErrors: null,
  });

  const place = { id: 'p1', name: 'The pier', latitude: 1, longitude: 2 };
  const space = await publish(person, 'PUBLIC', { place, pointOfInterest: place });
  await person.ask('mutation($id: ID!) { updateSpace(input: { id: $id, place: null, crop: "{}" }) { id } }', {
    id: space,
  });
  const { data } = await person.ask(
    '{ getPlace(id: "p1") { name spaces { totalCount edges { node { crop } } } } }',
  );
  expect(data.getPlace).toEqual({
    name: 'The pier',
    spaces: { totalCount: 1, edges: [{ node: { crop: '{}' } }] },
  });
});

test('the popular feed keeps its order for those who are reading it', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'reader');
  const [first, second] = [await publish(person, 'PUBLIC'), await publish(person, 'PUBLIC')];
  const query = `query($filters: SpaceFeedFilters!) { getSpaceFeed(filters: $filters) {
    version latestVersion edges { cursor node { id } } } }`;
  const feed = async (filters: object) =>
    (await person.ask(query, { filters: { type: 'BEST', first: 1, ...filters } })).data.getSpaceFeed;

  const before = await feed({});
  expect(before.edges[0].node.id).toBe(second);
  const id = randomUUID();
  await person.ask(
    `mutation { likeCreate(input: { id: "${id}", target: SPACE, objectID: "${first}" }) { id } }`,
  );
  await person.fetch('/inbox/new-order', { method: 'POST' });

  const { version } = before;
  expect(await feed({ version, after: before.edges[0].cursor })).toMatchObject({
    version,
    latestVersion: String(Number(version) + 1),
    edges: [{ node: { id: first } }],
  });
  expect((await feed({})).edges[0].node.id).toBe(first);
  // A version that is gone leads on in the newest.
  expect((await feed({ version: '999' })).edges[0].node.id).toBe(first);
});
