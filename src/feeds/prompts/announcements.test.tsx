import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { settings } from '#/core/config/settings';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { listOf } from '#/data/testing/mockService';
import { createEmptyUserProfileInfo } from '#/data/users/createEmptyUserProfileInfo';
import { store } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { ME, renderSignedIn } from '../testing/renderSignedIn';
import { Announcements, AnnouncementsContextContainer, formatDate, parseDate } from './AnnouncementsModule';

beforeAll(() => void vi.stubEnv('TZ', 'America/Los_Angeles'));
afterAll(() => void vi.unstubAllEnvs());
afterEach(() => void vi.useRealTimers());

test.each([
  ['2020-05-01T10:30:00.000Z', '2020-05-01 10:30'],
  ['2020-05-01T10:30:59Z', '2020-05-01 10:30'],
  ['2020-03-08 02:30', '2020-03-08 02:30'],
  ['2020-05-01', '2020-05-01 00:00'],
  ['Fri, 01 May 2020 10:30:00 GMT', '2020-05-01 03:30'],
])('%s is %s, west of UTC too', (text, mark) => {
  expect(formatDate(text)).toBe(mark);
  expect(parseDate(text).toISOString().slice(0, 16)).toBe(mark.replace(' ', 'T'));
});

const storedDate = (announcementAcknowledgedDate: string | null) => ({
  getUsers: listOf('User', [{ ...ME, announcementAcknowledgedDate }]),
  userUpdate: null,
});

function showAnnouncements(flag: unknown, goToURLScreen = (_url: string) => {}) {
  const tree = (mark: string | null) => (
    <LoggedInContext value={{ ...ME, announcementAcknowledgedDate: mark }}>
      <AnnouncementsContextContainer>
        <Announcements goToURLScreen={goToURLScreen} />
      </AnnouncementsContextContainer>
    </LoggedInContext>
  );
  const { requests, rerender } = renderSignedIn(tree(null), {
    flags: { enableAnnouncementModals: true, announcementModalList: JSON.stringify(flag) },
    respond: () => storedDate(null),
  });
  /** Presses "OKAY" on an announcement and passes the new mark back, as the user's record would. */
  return async (title: string): Promise<string> => {
    await screen.findByText(title);
    fireEvent.click(screen.getByText('OKAY'));
    await waitFor(() => expect(requests).toHaveLength(2));
    const mark = requests.splice(0).at(-1)?.variables.input.announcementAcknowledgedDate;
    rerender(tree(mark));
    await waitFor(() => expect(screen.queryByText(title)).toBeNull());
    return mark;
  };
}

test("announcements after the device's old mark show oldest first, and seconds do not make one stick", async () => {
  replace(store, { get: async () => '2020-03-01 10:00' });
  const acknowledge = showAnnouncements({
    value: [
      { id: 1, title: 'May', date: '2020-05-01T10:00:42Z' },
      { id: 1, title: 'April', date: '2020-04-01T10:00:00.000Z' },
      { id: 3, title: 'March', date: '2020-03-01T10:00:00.000Z' },
    ],
  });
  expect([await acknowledge('April'), await acknowledge('May')]).toEqual([
    '2020-04-01 10:00',
    '2020-05-01 10:00',
  ]);
  expect(screen.queryByTestId('announcement')).toBeNull();
});

test('an announcement without a date can be dismissed, and malformed entries do no harm', async () => {
  const acknowledge = showAnnouncements({ value: [null, { id: 1, title: 'Undated', content: {} }] });
  expect(parseDate(await acknowledge('Undated')).getTime()).not.toBeNaN();
});

test('a path in an announcement leads to the service, also from a web app on another host', async () => {
  replace(settings, { service: 'https://service.example.com' });
  const goToURLScreen = vi.fn();
  showAnnouncements({ value: [{ id: 1, title: 'Terms', url: '/legal/terms' }] }, goToURLScreen);
  fireEvent.click(await screen.findByText('Learn More'));
  expect(goToURLScreen).toHaveBeenCalledWith('https://service.example.com/legal/terms');
});

test('without a connection, OKAY dismisses at once and its date is sent later; the offline user gets none', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  const flag = { value: [{ id: 1, title: 'May', date: '2020-05-01T10:00:00Z' }] };
  const respond = vi
    .fn<() => unknown>(() => storedDate('2020-06-01 10:00'))
    .mockReturnValueOnce(new Error('offline'))
    .mockReturnValueOnce(storedDate(null));
  const options = {
    flags: { enableAnnouncementModals: true, announcementModalList: JSON.stringify(flag) },
    respond,
  };
  const tree = (
    <AnnouncementsContextContainer>
      <Announcements goToURLScreen={() => {}} />
    </AnnouncementsContextContainer>
  );
  const { requests, unmount } = renderSignedIn(tree, options);
  await screen.findByText('May');
  fireEvent.click(screen.getByText('OKAY'));
  expect(screen.queryByText('May')).toBeNull();
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(requests.flatMap(({ variables }) => variables.input ?? [])).toEqual([
    { announcementAcknowledgedDate: '2020-05-01 10:00' },
  ]);
  unmount();

  // Another device has acknowledged a later one.
  const later = renderSignedIn(tree, options);
  fireEvent.click(await screen.findByText('OKAY'));
  await act(() => vi.advanceTimersByTimeAsync(100));
  expect(later.requests.map(({ operationName }) => operationName)).toEqual(['Users']);
  later.unmount();

  renderSignedIn(tree, { ...options, user: createEmptyUserProfileInfo(OFFLINE_USER_ID) });
  await act(() => vi.advanceTimersByTimeAsync(100));
  expect(screen.queryByText('May')).toBeNull();
});
