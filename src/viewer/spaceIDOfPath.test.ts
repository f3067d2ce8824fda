import { expect, test } from 'vitest';
import { encodeUuidToShortId } from '#/data/spaces/shortIds';
import { spaceIDOfPath } from './spaceIDOfPath';

const ID = '5b0d6a52-6a0f-4a5e-9a35-0c5f5a1e7d01';

test.each([
  [`/space/${ID}`, ID],
  [`/space/${ID}/Composer/`, ID],
  [`/s/${encodeUuidToShortId(ID)}`, ID],
  [`/space/${ID}/SpaceLog`, undefined],
  ['/space/', undefined],
  ['/s/short', undefined],
])('%s', (path, id) => expect(spaceIDOfPath(path)).toBe(id));
