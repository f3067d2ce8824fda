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
import { DisableSleep, DisableSleepContextContainer } from './DisableSleep';
import { PermissionsFlowController, type PermissionsFlowControllerProps } from './PermissionsFlowController';

test.each<[AppState, AppState, string]>([
  ['background', 'active', 'foregrounded'],
  ['active', 'background', 'backgrounded'],
  ['inactive', 'background', 'backgrounded'],
  ['inactive', 'active', ''],
  ['active', 'inactive', ''],
  ['background', 'inactive', ''],
])('from %s to %s: %s', (before, after, expected) => {
  let calls = '';
  const tree = (state: AppState) => (
    <AppStateContext value={{ appState: state }}>
      <AppStateTrigger
        onBackground={() => {
          calls += 'backgrounded';
        }}
        onUnbackground={() => {
          calls += 'foregrounded';
        }}
      />
    </AppStateContext>
  );
  render(tree(before)).rerender(tree(after));
  expect(calls).toBe(expected);
});

test('the display stays on after a look at another app, until the last screen that needs it closes', async () => {
  const locks: { isHeld: boolean; release(): void }[] = [];
  const isAwake = () => locks.filter(({ isHeld }) => isHeld).length;
  const request = async () => {
    const lock = {
      isHeld: true,
      release() {
        this.isHeld = false;
      },
    };
    locks.push(lock);
    return lock;
  };
  vi.stubGlobal('navigator', Object.assign(Object.create(navigator), { wakeLock: { request } }));
  const setHidden = (isHidden: boolean) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    if (isHidden) for (const lock of locks) lock.release();
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const tree = (...screens: string[]) => (
    <DisableSleepContextContainer>
      {screens.map((name) => (
        <DisableSleep key={name} />
      ))}
    </DisableSleepContextContainer>
  );
  const view = render(tree('capture', 'upload'));
  view.rerender(tree('upload'));
  expect(isAwake()).toBe(1);
  setHidden(true);
  expect(isAwake()).toBe(0);
  setHidden(false);
  expect(isAwake()).toBe(1);
  view.rerender(tree());
  await vi.waitFor(() => expect(isAwake()).toBe(0));
  setHidden(false);
  expect(isAwake()).toBe(0);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('retry reads the device info again after a failure', async () => {
  replace(device, { id: () => Promise.reject(new Error('Unavailable')), osVersion: 30 });
  let retry = () => {};
  const view = render(
    <DeviceInfoContextContainer
      renderFailure={(onRetry) => {
        retry = onRetry;
        return 'failed';
      }}
    >
      <DeviceInfoContext.Consumer>
        {(info) => `${info.initialized} ${info.device} ${info.deviceID} ${info.iosDeviceType}`}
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
let emitAppState = (_state: AppState) => {};

beforeEach(() => {
  vi.clearAllMocks();
  replace(device, { os: 'android' });
  replace(links, { openSettings });
  replace(appState, {
    onChange: (listener) => {
      emitAppState = listener;
      return () => {};
    },
  });
});

/** Renders a permission flow with the given `status`, whose request resolves to `requestResult`. */
async function renderFlow(
  status: PermissionStatus | Error,
  requestResult: PermissionStatus = 'denied',
  props: Partial<PermissionsFlowControllerProps> = {},
) {
  const permissionsLib = {
    check: vi.fn(async (_name: PermissionName) => {
      if (status instanceof Error) throw status;
      return status;
    }),
    request: vi.fn(async (_name: PermissionName) => requestResult),
  };
  let lastArgs: Parameters<PermissionsFlowControllerProps['children']>[0] | undefined;
  await act(async () => {
    render(
      <PermissionsFlowController
        permissionName="camera"
        permissionedMethod={method}
        permissionsLib={permissionsLib}
        {...props}
      >
        {(args) => {
          lastArgs = args;
          return null;
        }}
      </PermissionsFlowController>,
    );
  });
  return {
    permissionsLib,
    press: () => act(async () => lastArgs?.callPermissionedMethod()),
    lastArgs: () => lastArgs,
  };
}

const promptProps = {
  settingsPromptTitle: 'Camera',
  settingsPromptDescription: 'Why',
  openSettingsPrompt: prompt,
};

test.each<
  [string, PermissionStatus | Error, PermissionStatus, Partial<PermissionsFlowControllerProps>, number[]]
>([
  // Call counts: the method, the system prompt, the app's prompt, the settings.
  ['authorized', 'authorized', 'denied', promptProps, [1, 0, 0, 0]],
  ['requested and granted', 'undetermined', 'authorized', promptProps, [1, 1, 0, 0]],
  ['requested and denied', 'undetermined', 'denied', promptProps, [0, 1, 0, 0]],
  [
    'notifications are never requested',
    'undetermined',
    'authorized',
    { permissionName: 'notification' },
    [0, 0, 0, 1],
  ],
  ['denied, with a prompt', 'denied', 'denied', promptProps, [0, 0, 1, 0]],
  ['restricted, without a prompt', 'restricted', 'denied', {}, [0, 0, 0, 1]],
  ['unknown', new Error('Check failed'), 'authorized', promptProps, [0, 0, 0, 0]],
])('a press with a permission that is %s', async (_, status, requestResult, props, counts) => {
  const { press, permissionsLib } = await renderFlow(status, requestResult, props);
  await press();
  const calls = [method, permissionsLib.request, prompt, openSettings].map((mock) => mock.mock.calls.length);
  expect(calls).toEqual(counts);
});

test('after a denial the next press opens the settings, even if the system reports undetermined', async () => {
  const { press } = await renderFlow('undetermined', 'denied', promptProps);
  await press();
  await act(async () => emitAppState('active'));
  await press();
  expect(prompt).toHaveBeenCalledOnce();
});

test('a permission granted in the settings applies when the user returns', async () => {
  const { press, permissionsLib } = await renderFlow('denied');
  await press();
  permissionsLib.check.mockResolvedValue('authorized');
  await act(async () => emitAppState('active'));
  await press();
  expect(method).toHaveBeenCalledOnce();
});

test('failures are reported, not thrown', async () => {
  expect((await renderFlow(new Error('Check failed'))).lastArgs()?.error).toBe('Check failed');
  method.mockImplementation(() => {
    throw new Error('No camera');
  });
  const { lastArgs } = await renderFlow('authorized', 'denied', { callPermissionMethodOnMount: true });
  expect(lastArgs()).toMatchObject({ permission: 'authorized', error: 'No camera' });
});
