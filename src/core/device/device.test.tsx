import { act, render } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { appState } from '#/platform/appState';
import type { AppState } from '#/platform/appState/types';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import type { PermissionName, PermissionStatus } from '#/platform/permissions/types';
import { replace } from '#/platform/testing/replace';
import { AppStateContext } from './AppStateContext';
import { AppStateTrigger } from './AppStateTrigger';
import { DeviceInfoContext } from './DeviceInfoContext';
import { DeviceInfoContextContainer } from './DeviceInfoContextContainer';
import { PermissionsFlowController, type PermissionsFlowControllerProps } from './PermissionsFlowController';

test.each<[AppState, AppState, string]>([
  ['background', 'active', 'back'],
  ['active', 'background', 'gone'],
  ['inactive', 'background', 'gone'],
  ['inactive', 'active', ''],
  ['active', 'inactive', ''],
  ['background', 'inactive', ''],
])('from %s to %s: %s', (before, after, heard) => {
  let said = '';
  const tree = (state: AppState) => (
    <AppStateContext value={{ appState: state }}>
      <AppStateTrigger
        onBackground={() => {
          said += 'gone';
        }}
        onUnbackground={() => {
          said += 'back';
        }}
      />
    </AppStateContext>
  );
  render(tree(before)).rerender(tree(after));
  expect(said).toBe(heard);
});

test('unreadable device facts are read again on retry', async () => {
  replace(device, { id: () => Promise.reject(new Error('Not now')), osVersion: 30 });
  let retry = () => {};
  const view = render(
    <DeviceInfoContextContainer
      renderFailure={(again) => {
        retry = again;
        return 'failed';
      }}
    >
      <DeviceInfoContext.Consumer>
        {(facts) => `${facts.initialized} ${facts.device} ${facts.deviceID} ${facts.iosDeviceType}`}
      </DeviceInfoContext.Consumer>
    </DeviceInfoContextContainer>,
  );
  await view.findByText('failed');
  replace(device, { id: async () => 'id1' });
  await act(async () => retry());
  await view.findByText('true id1 id1 AppleiPhone');
});

const openSettings = vi.fn(async () => {});
const method = vi.fn();
const prompt = vi.fn();
let tellAppState = (_state: AppState) => {};

beforeEach(() => {
  vi.clearAllMocks();
  replace(device, { os: 'android' });
  replace(links, { openSettings });
  replace(appState, {
    onChange: (listener) => {
      tellAppState = listener;
      return () => {};
    },
  });
});

/** A permission flow whose status is `held`, and whose request resolves to `answer`. */
async function flow(
  held: PermissionStatus | Error,
  answer: PermissionStatus = 'denied',
  props: Partial<PermissionsFlowControllerProps> = {},
) {
  const permissionsLib = {
    check: vi.fn(async (_name: PermissionName) => {
      if (held instanceof Error) throw held;
      return held;
    }),
    request: vi.fn(async (_name: PermissionName) => answer),
  };
  let given: Parameters<PermissionsFlowControllerProps['children']>[0] | undefined;
  await act(async () => {
    render(
      <PermissionsFlowController
        permissionName="camera"
        permissionedMethod={method}
        permissionsLib={permissionsLib}
        {...props}
      >
        {(now) => {
          given = now;
          return null;
        }}
      </PermissionsFlowController>,
    );
  });
  return {
    permissionsLib,
    press: () => act(async () => given?.callPermissionedMethod()),
    given: () => given,
  };
}

const texts = { settingsPromptTitle: 'Camera', settingsPromptDescription: 'Why', openSettingsPrompt: prompt };

test.each<
  [string, PermissionStatus | Error, PermissionStatus, Partial<PermissionsFlowControllerProps>, number[]]
>([
  // Call counts: the method, the system prompt, the app's prompt, the settings.
  ['authorized', 'authorized', 'denied', texts, [1, 0, 0, 0]],
  ['asked and granted', 'undetermined', 'authorized', texts, [1, 1, 0, 0]],
  ['asked and refused', 'undetermined', 'denied', texts, [0, 1, 0, 0]],
  [
    'notifications are never asked for',
    'undetermined',
    'authorized',
    { permissionName: 'notification' },
    [0, 0, 0, 1],
  ],
  ['denied, with texts', 'denied', 'denied', texts, [0, 0, 1, 0]],
  ['restricted, without texts', 'restricted', 'denied', {}, [0, 0, 0, 1]],
  ['unknown', new Error('No answer'), 'authorized', texts, [0, 0, 0, 0]],
])('a press with a permission that is %s', async (_, held, answer, props, counts) => {
  const { press, permissionsLib } = await flow(held, answer, props);
  await press();
  const calls = [method, permissionsLib.request, prompt, openSettings].map((each) => each.mock.calls.length);
  expect(calls).toEqual(counts);
});

test('after a denial the next press opens the settings, even if the system reports undetermined', async () => {
  const { press } = await flow('undetermined', 'denied', texts);
  await press();
  await act(async () => tellAppState('active'));
  await press();
  expect(prompt).toHaveBeenCalledOnce();
});

test('a permission granted in the settings applies when the user returns', async () => {
  const { press, permissionsLib } = await flow('denied');
  await press();
  permissionsLib.check.mockResolvedValue('authorized');
  await act(async () => tellAppState('active'));
  await press();
  expect(method).toHaveBeenCalledOnce();
});

test('failures are reported, not thrown', async () => {
  expect((await flow(new Error('No answer'))).given()?.error).toBe('No answer');
  method.mockImplementation(() => {
    throw new Error('No camera');
  });
  const { given } = await flow('authorized', 'denied', { callPermissionMethodOnMount: true });
  expect(given()).toMatchObject({ permission: 'authorized', error: 'No camera' });
});
