import { afterEach, expect, test, vi } from 'vitest';
import { permissions } from './index.web';

afterEach(() => {
  vi.unstubAllGlobals();
});

const failingWith = (name: string) => ({
  getUserMedia: () => Promise.reject(Object.assign(new Error(name), { name })),
});

test.each([
  ['a page on plain HTTP', undefined, 'authorized'],
  ['a device without a camera', failingWith('NotFoundError'), 'authorized'],
  ['a device without a camera, in Safari', failingWith('OverconstrainedError'), 'authorized'],
  ['a user who denies it', failingWith('NotAllowedError'), 'denied'],
])('camera permission for %s', async (_, mediaDevices, status) => {
  vi.stubGlobal('navigator', { mediaDevices });
  expect(await permissions.request('camera')).toBe(status);
});
