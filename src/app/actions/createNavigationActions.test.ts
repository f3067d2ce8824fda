import { expect, test, vi } from 'vitest';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { alerts } from '#/platform/alerts';
import { permissions } from '#/platform/permissions';
import type { PermissionName, PermissionStatus } from '#/platform/permissions/types';
import { replace } from '#/platform/testing/replace';
import { ScreenStack } from '../navigation/ScreenStack';
import { createNavigationActions } from './createNavigationActions';

function start(initialScreen: ScreenDescriptor = { name: 'SPACE_FEED', selectedFeed: 'POPULAR' }) {
  const stack = new ScreenStack({ initialScreen, defaultScreen: initialScreen, isRegistered: () => true });
  const state = { userID: 'me', enableAnimatedScreens: false, isCapturing: vi.fn(() => false) };
  const actions = createNavigationActions(stack.getTop().navigator, state);
  const screens = () => stack.getEntries().map(({ screen }) => screen);
  return { actions, state, screens };
}

function mockPermissions(
  statuses: Partial<Record<PermissionName, PermissionStatus>>,
  duringPrompt = () => {},
) {
  const request = vi.fn(async (name: PermissionName) => {
    duringPrompt();
    return statuses[name] ?? 'denied';
  });
  const show = vi.fn();
  replace(permissions, { request });
  replace(alerts, { show });
  return { request, show };
}

test('there are 38 navigation actions', () => expect(Object.keys(start().actions)).toHaveLength(38));

test("the user's own profile is pushed, or replaces the screen", () => {
  const { actions, screens } = start();
  const profile = { name: 'PROFILE', userID: 'me', skipUpdate: false };
  actions.goToProfile();
  actions.goToProfile(true);
  expect(screens()).toEqual([{ name: 'SPACE_FEED', selectedFeed: 'POPULAR' }, profile]);
});

test('a tag opens its feed once', () => {
  const { actions, screens } = start();
  for (const tag of ['art', 'art', 'music']) actions.goToHashTagSpaceFeed(tag);
  expect(screens().map((screen) => ('hashTag' in screen ? screen.hashTag : undefined))).toEqual([
    undefined,
    'art',
    'music',
  ]);
});

test('a capture needs the camera permission; location is optional', async () => {
  const { actions, screens } = start();
  const { request, show } = mockPermissions({ camera: 'denied', location: 'authorized' });
  await actions.goToSpaceLog();
  expect(show).toHaveBeenCalledWith('Camera Authorization', expect.any(String), expect.any(Array));
  expect(screens()).toHaveLength(1);

  request.mockImplementation(async (name) => {
    if (name === 'location') throw new Error('no such thing');
    return 'authorized';
  });
  await actions.goToSpaceLog();
  expect(screens().at(-1)).toEqual({ name: 'SPACE_LOG' });
});

test('no permission is requested while another screen or a capture has the camera', async () => {
  const { request, show } = mockPermissions({ camera: 'authorized' });
  await start({ name: 'SPACE_LOG' }).actions.goToARPlay('Composer', 'anchor', 's1');
  const { actions, state, screens } = start();
  state.isCapturing.mockReturnValue(true);
  await actions.goToSpaceLog();
  expect(request).not.toHaveBeenCalled();

  state.isCapturing.mockReturnValue(false);
  mockPermissions({ camera: 'authorized' }, () => state.isCapturing.mockReturnValue(true));
  await actions.goToARPlay('Composer', 'anchor', 's1');
  expect(screens()).toHaveLength(1);
  expect(show).not.toHaveBeenCalled();
});
