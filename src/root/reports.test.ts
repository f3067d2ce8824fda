import { expect, test, vi } from 'vitest';
import type { MyUserProfileInfo } from '#/data/types';
import { replace } from '#/platform/testing/replace';
import { analytics } from '#/platform/vendors/analytics';
import { maskSecrets } from './maskSecrets';
import { createRejectionReporter } from './reportRejections';
import { reportUser } from './reportUser';

test('a repeating failure is reported at most fifty times, and failed reports are dropped', async () => {
  const logEvent = vi.fn().mockRejectedValue(new Error('refused'));
  replace(analytics, { logEvent });
  const report = createRejectionReporter();
  await report('no error at all');
  expect(logEvent).toHaveBeenCalledWith(
    'rejected_promise',
    expect.objectContaining({ message: 'no error at all', stack: 'stack information not available' }),
  );
  const error = new Error('long');
  error.stack = 'x'.repeat(1000);
  for (let count = 0; count < 60; count++) await report(error);
  expect(logEvent).toHaveBeenCalledTimes(50);
  expect(logEvent.mock.lastCall?.[1].stack).toHaveLength(600);
});

test.each([
  [
    'of the user pool',
    { attributes: { sub: 'u1' }, groups: [] },
    {
      isEmployee: 'true',
      isWhitelisted: 'false',
      isGroupA: 'false',
      isGroupB: 'true',
      isGroupC: 'false',
      userGroups: 'Employees GroupB',
    },
  ],
  ['of another provider', undefined, { isWhitelisted: 'true', userGroups: 'AuthorizedUsers' }],
])('analytics receive the groups of a user %s', (_, identityUser, expected) => {
  const properties: Record<string, string> = {};
  const noop = () => {};
  const stub = { logEvent: noop, setCurrentScreen: noop, setUserId: vi.fn() };
  const setUserProperty = (name: string, value: string) => {
    properties[name] = value;
  };
  const user = { id: 'u1' } as MyUserProfileInfo;
  reportUser({ ...stub, setUserProperty }, user, new Set(['Employees', 'GroupB']), identityUser);
  expect(properties).toEqual(expected);
  expect(stub.setUserId).toHaveBeenCalledWith('u1');
});

test('keys, client ids and pool ids are masked in the log', () => {
  const config = { AWS_USER_POOL_ID: 'us-east-1_abc', SEGMENT_ANALYTICS_KEY: 'secret', STACK_ENV: 'prod1' };
  expect(maskSecrets(config)).toEqual({
    AWS_USER_POOL_ID: '***',
    SEGMENT_ANALYTICS_KEY: '***',
    STACK_ENV: 'prod1',
  });
});
