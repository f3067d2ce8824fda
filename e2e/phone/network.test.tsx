import { expect, test } from '@jest/globals';
import { remoteFlags } from '#/platform/remoteFlags';

const SERVICE = process.env.EXPO_PUBLIC_SERVICE_URL;

test('feature flags arrive', async () => {
  await remoteFlags.configure({ mobileKey: '', url: `${SERVICE}/flags` }, {});
  expect(await remoteFlags.boolVariation('enableAR', false)).toBe(true);
});
