import { randomUUID } from 'node:crypto';
import { type DocumentNode, Kind, print } from 'graphql';
import { expect, test } from 'vitest';
import * as feed from '#/data/documents/feed';
import * as notifications from '#/data/documents/notifications';
import * as Query from '#/data/documents/Query';
import { places } from '../places';
import { createSpace, signIn, startTestService, type TestUser, until } from '../testing/testService';
import { upload } from '../testing/upload';

const documents: Record<string, DocumentNode> = { ...Query, ...feed, ...notifications };
const isOperation = (name: string) => documents[name]?.definitions[0]?.kind === Kind.OPERATION_DEFINITION;

test('every document of the app executes without errors', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'asker');
  const friend = await signIn(url, 'friend');
  const place = { id: 'pier', name: 'The pier', latitude: 1, longitude: 2 };
  const sessionID = randomUUID();
  const space = await createSpace(user, { sessionID, place, pointOfInterest: place });
  await upload(user, sessionID);
  const [commentID, likeID, subscriptionID] = [randomUUID(), randomUUID(), randomUUID()];
  const filters = { first: 2 };
  const users = { ids: [user.id] };

  // Ordered so that each operation finds the data it needs.
  const variables: Record<string, object> = {
    RegistrationCodesRequestMore: {},
    ReprocessSpaceTrailer: { id: space },
    SpaceUpdate: { input: { id: space, privacy: 'PUBLIC', caption: 'With @friend at the #pier' } },
    CommentCreate: { input: { id: commentID, target: 'SPACE', objectID: space, text: 'Hello @friend' } },
    LikeCreate: { input: { id: likeID, target: 'COMMENT', objectID: commentID } },
    SubscriptionCreate: { input: { id: subscriptionID, target: 'USER', objectID: friend.id } },
    SpaceExplore: { input: { spaceID: space } },
    SpaceRemix: { input: { id: randomUUID(), name: 'Remix', remixParentID: space, published: true } },
    SpaceCreate: { input: { id: randomUUID(), name: 'Another', sessionID: randomUUID() } },
    UserUpdate: { input: { bio: 'Hello' } },
    RegistrationCodes: { filters },
    Comments: { id: space, first: 2 },
    Spaces: { filters: { ...filters, tag: 'PIER' } },
    SpacesWithTotalCount: { filters: { creatorID: user.id, state: 'SPACE_COMPLETE', sort: 'CREATED' } },
    SpacesTotalCount: { filters: { state: 'SPACE_COMPLETE', privacy: 'PRIVATE' } },
    SpaceByID: { id: space },
    SpaceMinByID: { id: space },
    SpaceByIDForLocalization: { id: space },
    getAttachment: { key: { name: 'gltf-zip', id: places[0]?.mapID, entity: 'map' } },
    Places: { filters: { text: 'pier' } },
    getPlace: { id: 'pier', first: 20, after: '' },
    SearchTags: { filters: { text: 'pi', first: 10 }, first: 1 },
    SearchTagSpaces: { filters: { text: 'pier', first: 1 }, first: 10 },
    SuggestTags: { filters },
    Users: { filters: users },
    FreshUsers: { filters: users },
    UserFollowers: { userFilters: users, followersFilters: filters },
    UserFollowing: { userFilters: users, followingFilters: filters },
    Subscriptions: { filters },
    Me: {},
    GenerateReferralCode: {},
    UserSearch: { filters: { text: 'FRI', first: 10 } },
    FollowSuggestions: { filters },
    SpaceFeed: { filters: { type: 'BEST', first: 10 } },
    SpaceFeedLatestVersion: { filters: { type: 'BEST', first: 10 } },
    Notifications: {},
    NotificationCount: { filters: { read: false } },
    NotificationSetRead: { filters: {} },
    IsUnusedRegistrationCode: { registrationCode: 'ABC' },
    LikeDelete: { id: likeID },
    CommentDelete: { id: commentID },
    SubscriptionDelete: { id: subscriptionID },
    SpaceDelete: { id: space },
  };
  const run = async (name: string, given = variables[name]) =>
    user.graphql(print(documents[name] as DocumentNode), given);
  const { data: read } = await until(async () => {
    const response = await run('SpaceByID');
    return response.data.getSpaceByID.node.trailerReady && response;
  });
  expect(read.getSpaceByID.node.state).toBe('SPACE_COMPLETE');

  // More codes can be requested only after sharing the existing ones.
  const share = print(documents.RegistrationCodeShare as DocumentNode);
  const codesOf = async (client: TestUser): Promise<string[]> => {
    const { data } = await client.graphql('{ getRegistrationCodes(filters: {}) { edges { node { id } } } }');
    return data.getRegistrationCodes.edges.map(({ node }: { node: { id: string } }) => node.id);
  };
  const given = await codesOf(friend);
  for (const registrationCode of given) await friend.graphql(share, { registrationCode });
  for (const registrationCode of await codesOf(user)) await user.graphql(share, { registrationCode });

  const responses: Record<string, object> = {};
  for (const name of Object.keys(variables)) {
    const { data, errors } = await run(name);
    expect(errors, name).toBeUndefined();
    const response: object = data[Object.keys(data)[0] as string];
    expect(response, name).not.toBeNull();
    responses[name] = response;
  }
  expect(responses.SearchTagSpaces).toMatchObject({
    edges: [{ node: { name: 'pier', tagSpaces: { edges: [{ node: { id: space } }], totalCount: 1 } } }],
  });
  expect(responses.Places).toMatchObject({ edges: [{ node: { id: 'pier', spaces: { totalCount: 1 } } }] });
  expect(responses.SpaceMinByID).toMatchObject({
    node: { mentions: [{ user: { username: 'friend' } }], comments: { totalCount: 1 } },
  });
  expect(responses.UserSearch).toMatchObject({
    edges: [{ node: { username: 'friend', mySubscriptionID: subscriptionID } }],
  });

  await friend.graphql('mutation { requestMoreRegistrationCodes }');
  const registrationCode = await until(async () =>
    (await codesOf(friend)).find((code) => !given.includes(code)),
  );
  expect((await friend.graphql(share, { registrationCode })).data.shareRegistrationCode.shareStatus).toBe(
    'SHARED',
  );
  expect((await run('RegistrationCodeClaim', { registrationCode })).data.claimRegistrationCode).toMatchObject(
    {
      usedBy: { username: 'asker' },
    },
  );
  expect((await run('DeleteUser', { input: { reasons: [] } })).data).toEqual({ harakiri: true });

  const covered = [...Object.keys(variables), 'RegistrationCodeShare', 'RegistrationCodeClaim', 'DeleteUser'];
  expect(covered.sort()).toEqual(Object.keys(documents).filter(isOperation).sort());
});
