import { expect, test } from 'vitest';
import { UserProfileInfo, UserSubscriptionInfo } from '../documents/fragments';
import {
  createDummySubscription,
  createDummyUserFragment,
  createDummyUserProfileFragment,
} from '../dummyCreators';
import { serve, show, stagesOf } from '../testing/serve';
import type { UserProfileInfo as Profile, User, UserList } from '../types';
import { SubscriptionCreateContainer, SubscriptionDeleteContainer } from './followContainers';

const followers = (totalCount: number, ...people: User[]): UserList<User> => ({
  __typename: 'UserConnection',
  totalCount,
  edges: people.map((node) => ({ __typename: 'UserEdge', cursor: 'x', node })),
});

function hold(reply: object, ...profiles: Profile[]) {
  const service = serve(() => ({ subscriptionCreate: reply, subscriptionDelete: reply }));
  const { cache } = service.client;
  for (const data of profiles) {
    cache.writeFragment({
      id: `User:${data.id}`,
      fragment: UserProfileInfo,
      fragmentName: 'UserProfileInfo',
      data,
    });
  }
  const follows = (id: string) =>
    cache.readFragment({ id: `User:${id}`, fragment: UserSubscriptionInfo }, true);
  const list = (held: UserList | undefined) =>
    held &&
    `${held.totalCount}:${held.edges.map(({ cursor, node }) => `${cursor}${node.id}${node.mySubscriptionID ?? ''}`)}`;
  return {
    ...service,
    /** The follow of the other, their followers, whom the viewer follows and who follows the viewer. */
    read: () => [
      follows('other')?.mySubscriptionID,
      list(follows('other')?.followers),
      list(follows('viewer')?.following),
      list(follows('viewer')?.followers),
    ],
  };
}

const viewer = createDummyUserProfileFragment('viewer');
const other = { ...createDummyUserProfileFragment('other'), followers: followers(4) };
const payload = { __typename: 'SubscriptionPayload', node: createDummySubscription('f'), userErrors: [] };
const refusal = {
  ...payload,
  node: null,
  userErrors: [{ __typename: 'UserError', message: 'no', field: null }],
};

test.each([
  ['both are held', payload, [other, viewer], ['f', '5:5viewer', '1:1otherf', '0:']],
  ['refused', refusal, [other, viewer], [null, '4:', '0:', '0:']],
  ['the viewer is not held', payload, [other], ['f', '5:5viewer', '1:1otherf', '0:']],
])('a follow shows on both sides: %s', async (_, reply, profiles, settled) => {
  const { client, read, requests } = hold(reply, ...profiles);
  const container = show(client, SubscriptionCreateContainer, {});
  const stages = await stagesOf(() => container.last.createSubscriptionWithUser(other, viewer), read);
  expect(stages).toEqual([['-1', '5:5viewer', '1:1other-1', '0:'], settled]);
  expect(requests[0]?.variables.input).toMatchObject({ target: 'USER', objectID: 'other' });
});

test("if the user's followers are not cached, only the follow itself is stored", async () => {
  const { client, read } = hold(payload, viewer);
  const { id, fragment } = { id: 'User:other', fragment: UserSubscriptionInfo };
  const container = show(client, SubscriptionCreateContainer, {});
  const user = createDummyUserFragment('other');
  await stagesOf(() => container.last.createSubscriptionWithUser(user, viewer), read);
  expect(client.cache.readFragment({ id, fragment })).toBeNull();
  expect(read()[2]).toBe('1:1otherf');
});

test.each([payload, refusal])('an unfollow ends the follow for any response', async (reply) => {
  const followed = { ...other, mySubscriptionID: 'f', followers: followers(4, viewer) };
  const fan = { ...viewer, followers: followers(1, followed), following: followers(1, followed) };
  const { client, read } = hold(reply, followed, fan);
  expect(read()).toEqual(['f', '4:xviewer', '1:xotherf', '1:xotherf']);
  const container = show(client, SubscriptionDeleteContainer, {});
  const stages = await stagesOf(() => container.last.deleteSubscriptionWithUser(followed, fan), read);
  const ended = [null, '3:', '0:', '1:xother'];
  expect(stages).toEqual([ended, ended]);
});

test('ignores a second follow, and an unfollow while the follow is pending', async () => {
  const { client, requests } = hold(payload);
  const create = show(client, SubscriptionCreateContainer, {});
  const end = show(client, SubscriptionDeleteContainer, {});
  const followed = { ...other, mySubscriptionID: '-1' };
  await expect(create.last.createSubscriptionWithUser(followed, viewer)).rejects.toBe('hasSub');
  await expect(end.last.deleteSubscriptionWithUser(followed, viewer)).rejects.toBe('invalid id');
  expect(requests).toEqual([]);
});
