import { gql } from '@apollo/client';
import { afterEach, expect, test, vi } from 'vitest';
import { createGraphQLClient } from './createGraphQLClient';
import { settleWrites, trackWrite } from './pendingWrites';

const mutation = gql`mutation Save { save { userErrors { message } } }`;

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['succeeds', [], false],
  ['is rejected', [{ __typename: 'UserError', message: 'No' }], true],
])('waits for a queued save whose mutation %s', async (_, userErrors, hasFailed) => {
  const fetch = vi.fn(async () => Response.json({ data: { save: { __typename: 'Payload', userErrors } } }));
  vi.stubGlobal('fetch', fetch);
  const client = createGraphQLClient({ uri: 'http://service/graphql' });
  const first = client.mutate({ mutation });
  trackWrite(
    client,
    first.then(() => client.mutate({ mutation })),
  );
  expect(await settleWrites(client, async () => 'saved')).toEqual({ result: 'saved', hasFailed });
  expect(fetch).toHaveBeenCalledTimes(2);
  // An earlier failure does not count against the next save.
  expect((await settleWrites(client, async () => {})).hasFailed).toBe(false);
});
