/*
 * Renders the update provider around a consumer that copies out the context value, and replaces
 * members of the platform objects to script the update service and app state changes. Rendering
 * and events run inside act, so effects and resolved promises settle before the assertions. The
 * last test checks the choice of deployment key by itself.
 */
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { appState } from '#/platform/appState';
import type { AppState } from '#/platform/appState/types';
import { replace } from '#/platform/testing/replace';
import { updates } from '#/platform/vendors/updates';
import { type CodePush, CodePushContext } from './CodePushContext';
import { CodePushContextContainer } from './CodePushContextContainer';
import { CODE_PUSH_DEPLOYMENT_KEYS, getDeploymentKey } from './deploymentKeys';

/**
 * Assigned whenever the consumer renders, so read it after act has finished.
 */
let contextValue: CodePush;

/**
 * Passing another key to rerender changes the prop of the mounted provider instead of mounting a
 * new one.
 */
const tree = (deploymentKey: string) => (
  <CodePushContextContainer deploymentKey={deploymentKey}>
    <CodePushContext.Consumer>
      {(value) => {
        contextValue = value;
        return null;
      }}
    </CodePushContext.Consumer>
  </CodePushContextContainer>
);

test('checks for updates on start, on resume and when the deployment changes', async () => {
  // Does nothing until the provider subscribes and its listener takes this place.
  let emitAppState = (_state: AppState) => {};
  replace(appState, {
    onChange: (listener) => {
      emitAppState = listener;
      return () => {};
    },
  });
  // An undefined answer means no update, so sync is not reached and the status stays at its
  // placeholder.
  const checkForUpdate = vi.fn(async () => undefined);
  replace(updates, { checkForUpdate });
  const view = render(tree('first'));
  await act(async () => view.rerender(tree('second')));
  await act(async () => emitAppState('background'));
  await act(async () => emitAppState('active'));
  // The calls come from the mount, the changed key and the resume; going to the background adds
  // none. The resume uses the new key although the listener was registered under the first.
  expect(checkForUpdate.mock.calls).toEqual([['first'], ['second'], ['second']]);
  expect(contextValue).toMatchObject({ syncStatus: 10000, otaInfo: { isOta: false, otaVersion: null } });
});

// The text null is valid JSON, but destructuring its result throws, so it ends like malformed
// text. An empty object still counts as an update, with a null version.
test.each([
  ['{"ota_version":"1.2"}', { isOta: true, otaVersion: '1.2', isFirstRun: true }],
  ['{}', { isOta: true, otaVersion: null, isFirstRun: true }],
  ['null', { isOta: false, otaVersion: null, isFirstRun: false }],
  ['not JSON', { isOta: false, otaVersion: null, isFirstRun: false }],
])("parses the running update's description %s", async (description, otaInfo) => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  replace(updates, { getRunningUpdate: async () => ({ description, isFirstRun: true }) });
  await act(async () => render(tree('key')));
  expect(contextValue.otaInfo).toEqual(otaInfo);
});

test('installs a newer release and reports its progress', async () => {
  const progress: (number | null)[] = [];
  replace(updates, {
    // The provider only tests whether the answer is truthy, so an empty object counts as an
    // available update.
    checkForUpdate: async () => ({}),
    async sync({ deploymentKey, minimumBackgroundDuration }, onStatus, onProgress) {
      // The tree sets no background duration, so the default of 60 is expected.
      expect([deploymentKey, minimumBackgroundDuration]).toEqual(['key', 60]);
      // Zero bytes give null instead of 0, 290 of 1000 gives 29, and 99.9 percent is rounded down
      // to 99.
      for (const receivedBytes of [0, 290, 999]) {
        await act(async () => onProgress({ receivedBytes, totalBytes: 1000 }));
        progress.push(contextValue.downloadProgress);
      }
      await act(async () => onStatus(1));
    },
  });
  await act(async () => render(tree('key')));
  // The status is sent last, so once it shows, the three progress values have been recorded.
  await vi.waitFor(() => expect(contextValue.syncStatus).toBe(1));
  expect(progress).toEqual([null, 29, 99]);
});

test('selects the deployment key by platform and channel', () => {
  // With debug off and staging on, the channel is PROD_STAGING; with debug on and staging off, it
  // is DEV.
  replace(CODE_PUSH_DEPLOYMENT_KEYS.IOS, { PROD_STAGING: 'a' });
  replace(CODE_PUSH_DEPLOYMENT_KEYS.ANDROID, { DEV: 'b' });
  expect(getDeploymentKey({ os: 'ios', debug: false, useCodePushStaging: true })).toBe('a');
  expect(getDeploymentKey({ os: 'android', debug: true, useCodePushStaging: false })).toBe('b');
});
