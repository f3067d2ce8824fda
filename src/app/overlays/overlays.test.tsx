import { act, fireEvent, screen as page, render, waitFor } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';
import { store } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { OfflineStatusToast } from './OfflineStatusToast';
import { OnboardingModal } from './OnboardingModal';

afterEach(() => store.remove('ONBOARDING_welcomeScreen'));

const welcome = (logEvent = vi.fn()) =>
  render(<OnboardingModal analytics={{ logEvent }} enableCarouselOboarding={false} />);

test('shows the welcome screen once per install', async () => {
  const logEvent = vi.fn();
  const first = welcome(logEvent);
  fireEvent.click(await page.findByText('GET STARTED'));
  expect(page.queryByText('Welcome!')).toBeNull();
  expect(logEvent.mock.calls.map(([name]) => name)).toEqual([
    'start_mapfeed_onboarding',
    'end_mapfeed_onboarding',
    'device_scale_info',
  ]);
  await waitFor(async () => expect(await store.get('ONBOARDING_welcomeScreen')).toBe('SEEN'));
  first.unmount();
  const second = welcome();
  await waitFor(() => expect(second.container.innerHTML).toBe(''));
});

test('an unreadable store does not block the app', async () => {
  replace(store, { get: () => Promise.reject(new Error('broken')) });
  const { container } = welcome();
  await waitFor(() => expect(container.innerHTML).toBe(''));
});

test('the toast follows the network, but never for the offline user', () => {
  const goOnline = vi.fn();
  const toast = (networkState: 'OFFLINE' | 'ONLINE', id = 'u1') => (
    <LoggedInContext value={createEmptyUserProfileInfo(id)}>
      <NetworkStateContext value={{ networkState, goOnline, goOffline() {}, retry() {} }}>
        <OfflineStatusToast enableOfflineMode />
      </NetworkStateContext>
    </LoggedInContext>
  );
  const { container, rerender } = render(toast('OFFLINE'));
  const isShown = () => !container.innerHTML.includes('translateY(-');
  expect(isShown()).toBe(true);
  act(() => page.getByText('RETRY').click());
  expect(goOnline).toHaveBeenCalledTimes(1);
  rerender(toast('ONLINE'));
  expect(isShown()).toBe(false);
  rerender(toast('OFFLINE'));
  // A finger moves a little during a tap.
  const dragUp = (distance: number) => {
    const retry = page.getByText('RETRY');
    fireEvent.mouseDown(retry, { clientY: 50 });
    fireEvent.mouseMove(retry, { clientY: 50 - distance, buttons: 1 });
    fireEvent.mouseUp(retry, { clientY: 50 - distance });
  };
  dragUp(1);
  expect(isShown()).toBe(true);
  dragUp(20);
  expect(isShown()).toBe(false);
  rerender(toast('OFFLINE', OFFLINE_USER_ID));
  expect(isShown()).toBe(false);
});
