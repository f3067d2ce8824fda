import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { secureStore } from '../secureStore';
import { SecretGroup } from '../secureStore/SecretGroup';
import { google } from '.';

beforeEach(async () => {
  const expired = { access: 'old', refresh: 'refresh', endsAt: '0' };
  for (const [name, value] of Object.entries(expired)) await secureStore.set(`google-${name}`, value);
  SecretGroup.forgetCached();
});

test('only a refusal by the service itself ends the session', async () => {
  vi.stubGlobal('fetch', async () => new Response('<html>', { status: 403 }));
  await expect(google.token()).rejects.toThrow();
  const fresh = { accessToken: 'new', refreshToken: 'refresh', expiresIn: 3600 };
  vi.stubGlobal('fetch', async () => Response.json(fresh));
  expect(await google.token()).toBe('new');
  vi.stubGlobal('fetch', async () => Response.json({ message: 'No' }, { status: 403 }));
  expect(await google.token('new')).toBeUndefined();
  expect(await google.token()).toBeUndefined();
});

test('after the clock was set back, the token is renewed once', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  let count = 0;
  vi.stubGlobal('fetch', async () =>
    Response.json({ accessToken: `token ${++count}`, refreshToken: 'refresh', expiresIn: 3600 }),
  );
  for (const ms of [0, 1000, -600_000, 1000]) {
    vi.setSystemTime(Date.now() + ms);
    await google.token();
  }
  expect(await google.token()).toBe('token 2');
});
