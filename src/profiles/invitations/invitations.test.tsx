import { expect, test, vi } from 'vitest';
import { readInvite, withInvite } from '#/platform/deepLinks/inviteParameter';
import { shareSheet } from '#/platform/shareSheet';
import { replace } from '#/platform/testing/replace';
import { getDisplayedName, sortAndFilterContacts } from './contactList';
import { shareCode } from './shareCode';

test.each([
  ['shared', true, 1, 1],
  ['shared', false, 1, 0],
  ['cancelled', true, 0, 0],
  ['failed', true, 0, 0],
] as const)(
  'a code whose sheet ends as %s (service reachable: %s)',
  async (result, isReachable, marks, events) => {
    replace(shareSheet, {
      open: () => (result === 'failed' ? Promise.reject(new Error()) : Promise.resolve(result)),
    });
    const onShareCode = vi.fn(() => (isReachable ? Promise.resolve() : Promise.reject(new Error())));
    const logEvent = vi.fn();
    await shareCode('CODE', { onShareCode, analytics: { logEvent } }).catch(() => {});
    expect([onShareCode.mock.calls.length, logEvent.mock.calls.length]).toEqual([marks, events]);
  },
);

test('contacts are sorted by name, then the unnamed by number, without those that have no number', () => {
  const numbers = (...all: string[]) => all.map((number) => ({ number }));
  const sorted = sortAndFilterContacts([
    { phoneNumbers: numbers('', '2') },
    { givenName: 'Zoo', phoneNumbers: numbers('9') },
    { givenName: 'No', familyName: 'Number', phoneNumbers: numbers('') },
    { phoneNumbers: numbers('1') },
    { familyName: 'École', phoneNumbers: numbers('8') },
    { givenName: 'bakery', familyName: 'Corner', phoneNumbers: numbers('7') },
  ]);
  expect(sorted.map(getDisplayedName)).toEqual(['bakery Corner', 'École', 'Zoo', '1', '2']);
});

test('a referral link carries its code and path in one parameter', () => {
  const link = withInvite('https://example.com/earlyaccess', 'abc123', '/mapfeed?a=1&b=2');
  expect(link).not.toContain('&');
  expect(readInvite(link)).toEqual({ $canonical_identifier: 'abc123', $deeplink_path: '/mapfeed?a=1&b=2' });
  for (const other of ['https://example.com/', 'https://example.com/?invite=/mapfeed', 'x?invite=%']) {
    expect(readInvite(other)).toBeUndefined();
  }
});
