import { expect, test } from 'vitest';
import { TokenManager } from '#/app/contexts/TokenManager';
import { replace } from '#/platform/testing/replace';
import { webPage } from '#/platform/webPage';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { USER_AGENT_UNIQUE_STRING } from '../webview/userAgent';
import { authorize } from './authorize';

test.each([
  ['signed in', 'token', '', {}, 'token'],
  ['signed out', undefined, '', {}, 'ANONYMOUS'],
  ['a page with an injected token', undefined, USER_AGENT_UNIQUE_STRING, { Authorization: 'given' }, 'given'],
  ['a page without one', undefined, USER_AGENT_UNIQUE_STRING, {}, ''],
])('%s', async (_, token, userAgent, injected, header) => {
  replace(TokenManager, { readToken: async () => token });
  replace(webPage, { userAgent: () => userAgent, injected: () => injected });
  const client = HalcyraClient.create('', { before: () => authorize(client) });
  expect(await client.getAuthHeader()).toBe(header);
});

test('a user whose token cannot be renewed does not become a stranger', async () => {
  replace(TokenManager, { readToken: () => Promise.reject(new Error('offline')) });
  const client = HalcyraClient.create('', { before: () => authorize(client) });
  await expect(client.getAuthHeader()).rejects.toThrow('offline');
});
