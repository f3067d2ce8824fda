import { expect, test } from 'vitest';
import { signIn, signInByEmail, startTestService } from '../testing/testService';

const TOPICS = [
  'SPACE_READY',
  'SPACE_TRAILER_READY',
  'SPACE_LIKED',
  'SPACE_COMMENTED',
  'SPACE_PUBLISHED',
  'SPACE_REMIXED',
  'SPACE_FAILED',
  'USER_FOLLOWED',
  'COMMENT_LIKED',
  'COMMENT_MENTION_CREATED',
  'SPACE_MENTION_CREATED',
  'REGISTRATION_CODE_CLAIMED',
  'MORE_CODES_REQUEST_ACCEPTED',
];

test('a new user gets full feeds, working media, follow suggestions and invitation codes', async () => {
  const { url } = await startTestService({ empty: false });
  const newcomer = await signIn(url, 'newcomer');
  const { data } = await newcomer.graphql(`{
    getSpaceFeed(filters: { type: BEST, first: 40 }) { edges { node {
      id name trailerPlaybackID mapID anchorID pointOfInterest { city } creator { profileUrl } comments { totalCount }
      map { anchorPreviews(first: 20) { edges { node { anchorID preview } } } }
    } } }
    getFollowSuggestions(filters: { first: 10 }) { edges { node { followers { totalCount } } } }
    suggestTags(filters: { first: 10 }) { edges { node { name } } }
    getPlaces(filters: { text: "" }) { edges { node { name } } }
    getRegistrationCodes(filters: { first: 1000 }) { edges { node { shareStatus } } }
    getNotifications { totalCount }
  }`);
  // biome-ignore lint/suspicious/noExplicitAny: the query above defines the shape
  const nodes = (connection: any): any[] => connection.edges.map(({ node }: any) => node);
  const spaces = nodes(data.getSpaceFeed);
  expect(spaces.length).toBeGreaterThanOrEqual(25);
  expect(spaces[0].name).toBe('Last light on the quay');
  expect(spaces.slice(0, 3).map(({ name }) => name)).toContain('Climb the tower');
  expect(new Set(spaces.map((space) => space.trailerPlaybackID)).size).toBeGreaterThanOrEqual(25);
  expect(Math.max(...spaces.map((space) => space.comments.totalCount))).toBeGreaterThan(20);
  const files = spaces.flatMap((space) => [
    `/stream/${space.trailerPlaybackID}.m3u8`,
    `/stream/${space.trailerPlaybackID}/high.mp4`,
    `/image/${space.trailerPlaybackID}/thumbnail.png?time=0`,
    space.creator.profileUrl,
    ...nodes(space.map.anchorPreviews).map(({ preview }) => preview),
  ]);
  for (const file of new Set(files)) {
    expect((await newcomer.fetch(file, { method: 'HEAD' })).status, file).toBe(200);
  }
  for (const space of spaces) {
    expect(space.pointOfInterest.city).toBeTruthy();
    expect(nodes(space.map.anchorPreviews).map(({ anchorID }) => anchorID)).toContain(space.anchorID);
  }
  expect(nodes(data.getFollowSuggestions)).toHaveLength(10);
  expect(nodes(data.suggestTags)).toHaveLength(10);
  expect(nodes(data.getPlaces).length).toBeGreaterThan(4);
  expect(nodes(data.getRegistrationCodes)).toEqual(Array(5).fill({ shareStatus: 'NOT_SHARED' }));
  expect(data.getNotifications.totalCount).toBe(1);
});

test('the host account has every kind of space and notification', async () => {
  const { url } = await startTestService({ empty: false });
  const host = await signInByEmail(url, 'courtyard_notes@plenoro.example');
  const { data } = await host.graphql(
    `query ($me: ID!) {
      me { followers { totalCount } }
      getNotifications { edges { node { topic from { username } item { __typename } } } }
      drafts: getSpaces(filters: { creatorID: $me, state: SPACE_COMPLETE, privacy: PRIVATE }) { totalCount }
      personal: getSpaces(filters: { creatorID: $me, privacy: PERSONAL }) { totalCount }
      processing: getSpaces(filters: { creatorID: $me, state: PROCESSING }) { totalCount }
    }`,
    { me: host.id },
  );
  expect(data.me.followers.totalCount).toBeGreaterThan(20);
  for (const list of ['drafts', 'personal', 'processing'])
    expect(data[list].totalCount, list).toBeGreaterThan(0);
  const received = new Map<string, { item: unknown }>();
  for (const { node } of data.getNotifications.edges) received.set(node.topic, node);
  expect([...received.keys()].sort()).toEqual([...TOPICS].sort());
  for (const [topic, { item }] of received) {
    if (topic !== 'MORE_CODES_REQUEST_ACCEPTED') expect(item, topic).toBeTruthy();
  }
});
