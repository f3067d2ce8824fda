import { expect, test } from 'vitest';
import { createDummySpace, createDummyUserFragment } from '../dummyCreators';
import type { Space } from '../types';
import { getRoomName } from './getRoomName';
import { getSettingById } from './privacySettings';
import { decodeShortIdToUuid, encodeUuidToShortId } from './shortIds';
import {
  getCityStateText,
  getRemixOverrideTrailerPlaybackID,
  isSpaceBackfilled,
  isSpaceEditable,
  isTrailerReadyOrNonExistent,
  isUsersSpacePersonal,
} from './spaceHelpers';

const space = (fields: Partial<Space> = {}): Space => ({ ...createDummySpace(), ...fields });

test('short ids round-trip', () => {
  const ids = {
    '00000000-0000-4000-8000-000000000000': '000000001vGeH72LxVtxKg',
    'ffffffff-ffff-4fff-bfff-ffffffffffff': '7N42dgm5pw9utfkXp3nwyH',
  };
  for (const [uuid, shortId] of Object.entries(ids)) {
    expect(encodeUuidToShortId(uuid.toUpperCase())).toBe(shortId);
    expect(decodeShortIdToUuid(shortId)).toBe(uuid);
  }
  expect(decodeShortIdToUuid('0'.repeat(22))).toBe('00000000-0000-0000-0000-000000000000');
  expect(decodeShortIdToUuid('Z'.repeat(22))).toMatch(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/);
});

test.each([
  [encodeUuidToShortId, '00000000-0000-1000-8000-000000000000'],
  [encodeUuidToShortId, '00000000000040008000000000000000'],
  [decodeShortIdToUuid, '0'.repeat(21)],
  [decodeShortIdToUuid, '0'.repeat(23)],
  [decodeShortIdToUuid, `${'0'.repeat(21)}_`],
])('%s rejects %s', (convert, value) => {
  let thrown: unknown;
  try {
    convert(value);
  } catch (error) {
    thrown = error;
  }
  expect(thrown).toBe(`${value} incorrect value, please verify based on uuid/base62 specs`);
});

const pending = { trailerAssetID: 'a', trailerPlaybackID: 'b', trailerReady: false };
const ready = { trailerReady: true, watermarkTrailerReady: true };

test.each([
  ['no trailer at all', {}, true, true],
  ['a pending trailer', pending, false, false],
  [
    'a pending watermarked trailer',
    { watermarkTrailerAssetID: 'a', watermarkTrailerPlaybackID: 'b' },
    false,
    false,
  ],
  [
    'a remix that is still processing',
    { ...pending, ...ready, remixParentID: 'p', state: 'PROCESSING' },
    true,
    false,
  ],
] as [string, Partial<Space>, boolean, boolean][])('%s', (_, fields, isReady, isEditable) => {
  expect(isTrailerReadyOrNonExistent(space(fields))).toBe(isReady);
  expect(isSpaceEditable(space(fields))).toBe(isEditable);
});

test('space helpers', () => {
  const pointOfInterest = {
    ...createDummySpace().pointOfInterest,
    city: 'Lisbon',
    state: 'LX',
  } as Space['pointOfInterest'];
  expect(getCityStateText(space({ pointOfInterest }))).toBe('Lisbon, LX');
  expect(getCityStateText(space({ pointOfInterest: null }))).toBeNull();

  const parent = space({ trailerPlaybackID: 'parent' });
  expect(getRemixOverrideTrailerPlaybackID(space({ remixParentID: 'p' }), parent)).toBe('parent');
  expect(getRemixOverrideTrailerPlaybackID(space({ remixParentID: 'p', ...ready }), parent)).toBeNull();
  expect(getRemixOverrideTrailerPlaybackID(space())).toBeNull();

  const personal = space({ privacy: 'PERSONAL' });
  expect(['1', '2'].map((id) => isUsersSpacePersonal(personal, createDummyUserFragment(id)))).toEqual([
    false,
    true,
  ]);

  const times = ['2019-06-01T00:00:00.000Z', '2019-06-01T00:00:00.001Z'];
  expect(times.map((createdAt) => isSpaceBackfilled(space({ createdAt })))).toEqual([false, true]);

  expect(getRoomName('ID', 'My  Layer')).toBe('space_ID_my__layer');
  expect(getSettingById('PERSONAL').title).toBe('Personal');
  expect(getSettingById('PRIVATE').title).toBe('Public');
});
