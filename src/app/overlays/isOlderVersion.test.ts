import { expect, test } from 'vitest';
import { isOlderVersion } from './isOlderVersion';

test.each([
  ['1.4.0', '1.10.0', true],
  ['1.10.0', '1.10.0', false],
  ['2.0.0', '1.10.0', false],
  ['1.0.0-beta.2', '1.0.0-beta.11', true],
  ['1.0.0-beta', '1.0.0', true],
  ['1.0.0+7', '1.0.0', false],
])('%s is older than %s: %s', (version, otherVersion, older) =>
  expect(isOlderVersion(version, otherVersion)).toBe(older),
);

test('an invalid version cannot be compared', () => {
  expect(() => isOlderVersion('', '0.0.0')).toThrow('Invalid Version');
});
