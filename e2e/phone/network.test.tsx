import { expect, test } from '@jest/globals';
import { SIGN_UP_MESSAGES, toStepError } from '#/accounts/StepError';
import { describeFailure } from '#/core/describeFailure';
import '#/platform/fetchErrors';
import { remoteFlags } from '#/platform/remoteFlags';

const SERVICE = process.env.EXPO_PUBLIC_SERVICE_URL;

test('feature flags arrive', async () => {
  await remoteFlags.configure({ mobileKey: '', url: `${SERVICE}/flags` }, {});
  expect(await remoteFlags.boolVariation('enableAR', false)).toBe(true);
});

test('a failed request is told apart from a cancelled one, as in a browser', async () => {
  const lost = await fetch('http://localhost:1').catch((error) => error);
  expect(describeFailure(lost.message)).toBe('Check your connection and try again.');
  expect(toStepError(lost, SIGN_UP_MESSAGES).kind).toBe('network');

  const controller = new AbortController();
  const cancelled = fetch(`${SERVICE}/flags`, { signal: controller.signal });
  controller.abort();
  await expect(cancelled).rejects.toMatchObject({ name: 'AbortError' });
});
