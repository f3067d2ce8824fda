/*
 * Checks the link helpers with tables of inputs and expected results: reading system URLs,
 * splitting a URL into path and query, and choosing the screen for a notification.
 */
import { expect, test } from 'vitest';
import { settings } from '#/core/config/settings';
import { createDummyNotification } from '#/data/dummyCreators';
import { encodeUuidToShortId } from '#/data/spaces/shortIds';
import { parseUrl } from './parseUrl';
import { readSystemUrl } from './readSystemUrl';
import { resolveScreen } from './resolveScreen';

const SPACE_ID = '3f2b8c1e-9d4a-4b6f-8a57-0c1d2e3f4a5b';
const toSpace = { screen: { name: 'mapfeed', deeplinkSpaceID: SPACE_ID } };

// The short and the full form of an ID must lead to the same space. An ID that cannot be decoded
// gives no screen instead of an error.
test.each([
  [`https://plenoro.example/s/${encodeUuidToShortId(SPACE_ID)}`, toSpace],
  ['https://plenoro.example/s/too-short', { screen: undefined }],
  [`https://plenoro.example/space/${SPACE_ID}?from=mail`, toSpace],
  [`${settings.webSpaceViewUrl}/space/${SPACE_ID}`, toSpace],
  ['https://plenoro.example/imprint', { screen: undefined }],
  ['vesk://open?webViewUrl=view.example.com', { webViewUrl: 'http://view.example.com' }],
  ['vesk://open?webViewUrl=https%3A%2F%2Fview.example.com', { webViewUrl: 'https://view.example.com' }],
  ['vesk://login', { webViewUrl: undefined }],
])('%s', (url, opened) => expect(readSystemUrl(url)).toEqual(opened));

// Digits become a number, so `0042` gives 42, while `x1` stays text. In the last row, the empty
// segment and the fragment are dropped, and the broken escape becomes a replacement character
// followed by `%A` instead of throwing.
test.each([
  ['/mapfeed?deeplinkSpaceID=0042&a=true&b=x1', ['mapfeed'], { deeplinkSpaceID: 42, a: true, b: 'x1' }],
  ['notifications/open?notificationID=n%201', ['notifications', 'open'], { notificationID: 'n 1' }],
  ['https://plenoro.example//s/abc?x=%E0%A4%A#end', ['s', 'abc'], { x: '\ufffd%A' }],
])('parses %s', (url, paths, query) => expect(parseUrl(url)).toEqual({ paths, query }));

// In the second URL, `open` counts as the host, which leaves the path empty.
test.each(['?x=1', 'vesk://open?notificationID=1', ''])('"%s" has no path', (url) => {
  expect(() => parseUrl(url)).toThrow('no path');
});

const singleSpace = (selectedSpaceID: string, commentsOpen = false) => ({
  name: 'SINGLETON_SPACE_FEED',
  selectedSpaceID,
  commentsOpen,
  shareOpen: false,
  mapExpanded: false,
});
const draft = { id: 's1', privacy: 'PRIVATE', deletedAt: null };
/**
 * The space is two levels down here, at `item.object.object`, where `COMMENT_LIKED` looks for it.
 */
const inner = { object: { id: 'c1', object: { id: 's1' } } };

// The same space opens in the editor as a private draft, but in the feed once it is deleted or
// public. A missing item gives an empty ID, and a topic without an entry gives undefined.
test.each([
  ['SPACE_READY', draft, { name: 'SPACE_EDIT', spaceID: 's1', publishFlow: true }],
  ['SPACE_READY', { ...draft, deletedAt: '2026-01-01' }, singleSpace('s1')],
  ['SPACE_TRAILER_READY', { ...draft, privacy: 'PUBLIC' }, singleSpace('s1')],
  ['SPACE_COMMENTED', { id: 'c1', object: { id: 's1' } }, singleSpace('s1', true)],
  ['COMMENT_LIKED', inner, singleSpace('s1', true)],
  ['SPACE_LIKED', null, singleSpace('')],
  ['USER_FOLLOWED', null, { name: 'PROFILE', userID: 'u1', skipUpdate: false }],
  ['SPACE_FAILED', draft, undefined],
] as const)('resolves the screen of a %s notification about %j', (topic, item, screen) => {
  const from = { __typename: 'User', id: 'u1', username: 'someone', profileUrl: '' } as const;
  const notification = { ...createDummyNotification('n1'), topic, item: item as never, from };
  expect(resolveScreen(notification)).toEqual(screen);
});
