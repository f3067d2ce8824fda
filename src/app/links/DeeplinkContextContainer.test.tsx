/*
 * Drives `DeeplinkContextContainer` through fake sources of links, URLs and notifications, and
 * checks which screens it opens and which state it provides. `start` renders it against a mocked
 * service and returns the listeners it registered, so that a test plays the platform's part by
 * calling them. The consumer copies the context into the shared `state` variable whenever it
 * renders, so assertions see the value of the latest render.
 */
import { act, render, waitFor } from '@testing-library/react';
import { useContext } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { GraphQLClientProvider } from '#/data/client/GraphQLClientContext';
import { createDummyNotification } from '#/data/dummyCreators';
import { listOf, mockService } from '#/data/testing/mockService';
import { alerts } from '#/platform/alerts';
import type { OpenedLink } from '#/platform/deepLinks/types';
import { links } from '#/platform/links';
import { push } from '#/platform/push';
import type { OpenedNotification } from '#/platform/push/types';
import { replace } from '#/platform/testing/replace';
import { DeeplinkContext, type LinkState } from './DeeplinkContext';
import { DeeplinkContextContainer } from './DeeplinkContextContainer';

let state: LinkState;
function Consumer() {
  state = useContext(DeeplinkContext);
  return null;
}

type Records = { id: string; status: string }[];

/**
 * The argument decides the service's answers: an array is served as records, an `Error` is
 * returned as it is, and a function is called for each request, so that the outcome can change
 * during a test.
 */
function start(notifications: Records | Error | (() => Records | Promise<never>) = []) {
  let click: (link: OpenedLink) => void = () => {};
  let open: (url: string) => void = () => {};
  let receive: (notification: OpenedNotification) => void = () => {};
  replace(links, {
    onUrl: (listener) => {
      open = listener;
      return () => {};
    },
  });
  replace(push, {
    listen: (_, listener) => {
      receive = listener;
      return () => {};
    },
  });
  const subscribe = (listener: typeof click) => {
    click = listener;
    return () => {};
  };
  const { client, requests } = mockService(({ operationName, variables }) => {
    if (notifications instanceof Error) return notifications;
    const found = typeof notifications === 'function' ? notifications() : notifications;
    // Passed on without waiting, so that a request can reject or stay pending for good.
    if (found instanceof Promise) return found;
    const records = found.map((fields) => ({ ...createDummyNotification(fields.id), ...fields }));
    // The mutation returns just the records whose IDs were sent, but the query returns every
    // record, whatever IDs it asks for.
    return operationName === 'NotificationsSetRead'
      ? { setNotificationsRead: records.filter(({ id }) => variables.filters.ids.includes(id)) }
      : { getNotifications: listOf('Notification', records, { totalCount: records.length }) };
  });
  const navigateToScreen = vi.fn();
  const logEvent = vi.fn();
  render(
    <GraphQLClientProvider client={client}>
      <DeeplinkContextContainer
        analytics={{ logEvent }}
        navigateToScreen={navigateToScreen}
        branchLibrary={{ subscribe }}
      >
        <Consumer />
      </DeeplinkContextContainer>
    </GraphQLClientProvider>,
  );
  // With `foreground` set, the container does not call `finish`, so an empty one is enough.
  const tap = (deepLink: string) =>
    act(() => receive({ deepLink, tapped: true, foreground: true, finish() {} }));
  // By now the layout effect has run within `render` and replaced the three placeholder functions
  // with the container's listeners. Building this object any earlier would return the
  // placeholders.
  return { click, open, tap, navigateToScreen, logEvent, requests };
}

test('a clicked link opens the screen named by its path, ignoring a name in the query', () => {
  const { click, navigateToScreen } = start();
  const $deeplink_path = '/app/PROFILE?userID=u1&name=OTHER';
  // Without the `+clicked_branch_link` flag, the same path must open nothing.
  act(() => click({ params: { $deeplink_path } }));
  expect(navigateToScreen).not.toHaveBeenCalled();
  // The last path segment, PROFILE, becomes the name and wins over `name=OTHER`, while the other
  // query values are passed on to the screen.
  act(() => click({ params: { $deeplink_path, '+clicked_branch_link': true } }));
  expect(navigateToScreen.mock.calls).toEqual([[{ name: 'PROFILE', userID: 'u1' }]]);
});

test('a malformed link is ignored, and an app-scheme URL only sets the viewer', () => {
  const { click, open, tap, navigateToScreen } = start();
  act(() => click({ params: { $deeplink_path: '?x=1', '+clicked_branch_link': true } }));
  // Here `open` is in the place of the host, so the link has no path, and parsing it throws inside
  // the guard.
  tap('vesk://open?notificationID=1');
  act(() => open('vesk://open?webViewUrl=view.example.com'));
  expect(state.webViewUrl).toBe('http://view.example.com');
  // A later URL without `webViewUrl` clears the earlier value instead of keeping it.
  act(() => open('vesk://login'));
  expect(state.webViewUrl).toBeUndefined();
  expect(navigateToScreen).not.toHaveBeenCalled();
});

test('a tapped notification is marked read and opens its screen', async () => {
  const { tap, navigateToScreen, requests } = start([
    { id: 'n1', status: 'UNREAD' },
    { id: 'n2', status: 'READ' },
    { id: 'n3', status: 'UNREAD' },
  ]);
  tap('notifications/open?notificationID=n1');
  // Loading starts within the tap itself, before the service has answered.
  expect(state).toMatchObject({ isLoading: true, isNotification: true, notificationID: ['n1'] });
  await waitFor(() => expect(state).toMatchObject({ isLoading: false, isNotification: false }));
  expect(navigateToScreen).toHaveBeenCalledTimes(1);
  // The service returned all three records although only n1 was asked for, so the unread n1 and n3
  // are marked, and n2, which is already read, is left out.
  await waitFor(() => expect(requests.at(-1)?.variables).toEqual({ filters: { ids: ['n1', 'n3'] } }));
});

// An error that the service itself returns is treated like an empty list, unlike the failed
// requests of the next test.
test.each([
  ['no longer exists', []],
  ['cannot be fetched', new Error('refused')],
])('a notification that %s opens the popular feed', async (_, notifications) => {
  const { tap, navigateToScreen } = start(notifications);
  tap('notifications/open?notificationID=n1');
  await waitFor(() => expect(state.isLoading).toBe(false));
  expect(navigateToScreen.mock.calls).toEqual([[expect.objectContaining({ name: 'SPACE_FEED' })]]);
});

test.each([
  ['fails', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['gets no response', () => new Promise<never>(() => {})],
])('a notification whose request %s can be opened again', async (_, fail) => {
  // Fake timers let the case without a response reach the container's time limit at once.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const show = vi.fn<typeof alerts.show>();
  replace(alerts, { show });
  let isOffline = true;
  const { tap, navigateToScreen } = start(() => (isOffline ? fail() : [{ id: 'n1', status: 'READ' }]));
  tap('notifications/open?notificationID=n1');
  // The steps add up to 10,000 ms, the longest time a notification may load. Each has its own
  // `act`, so that React applies the updates of the first step before the second begins.
  for (const ms of [9000, 1000]) await act(() => vi.advanceTimersByTimeAsync(ms));
  expect(state).toMatchObject({ isLoading: false, isNotification: false });
  expect(navigateToScreen).not.toHaveBeenCalled();
  // The service function reads this flag on each request, so just the attempts from here on
  // succeed.
  isOffline = false;
  // The buttons are the third argument of `show`; pressing RETRY puts the same notification ID
  // back into the state.
  act(() => show.mock.calls[0]?.[2]?.find(({ text }) => text === 'RETRY')?.onPress?.());
  await act(() => vi.advanceTimersByTimeAsync(100));
  expect(navigateToScreen).toHaveBeenCalledOnce();
  // The successful retry must not raise another alert.
  expect(show).toHaveBeenCalledOnce();
});

test('a second notification that is tapped while the first loads waits for its own response', async () => {
  const { tap, navigateToScreen } = start([{ id: 'n2', status: 'READ' }]);
  tap('notifications/open?notificationID=n1');
  // Replaces the subtree that was loading n1, because the ID is its key. The new one has to start
  // out loading.
  tap('notifications/open?notificationID=n2');
  expect(navigateToScreen).not.toHaveBeenCalled();
  await waitFor(() => expect(state.isLoading).toBe(false));
  expect(navigateToScreen).toHaveBeenCalledTimes(1);
  // An empty result that is taken for a finished one would show up here as the popular feed.
  expect(navigateToScreen).not.toHaveBeenCalledWith(expect.objectContaining({ name: 'SPACE_FEED' }));
});

test('a link opens even if analytics throws', () => {
  const { click, navigateToScreen, logEvent } = start();
  // The event is logged before navigation, so an error that escaped from logging would keep the
  // screen from opening.
  logEvent.mockImplementation(() => {
    throw new Error('broken');
  });
  act(() => click({ params: { $deeplink_path: '/SETTINGS', '+clicked_branch_link': true } }));
  expect(navigateToScreen).toHaveBeenCalledWith({ name: 'SETTINGS' });
});
