import { expect, test } from 'vitest';
import { addFrameData, getFrameInfo } from './frameInfos';
import { extractCaption, formatCaptionToLength, getLocationText, getNumberTextShort } from './spaceText';

test.each([
  [999, 0, '999'],
  [1499, 0, '1k'],
  [1500, 0, '2k'],
  [1150, 1, '1.2k'],
  [999_999, 0, '1000k'],
  [1_000_000, 0, '1m'],
])('%i with %i decimals is %s', (count, decimals, text) => {
  expect(getNumberTextShort(count, decimals)).toBe(text);
});

test('captions are cut at their metadata and truncated between characters', () => {
  expect([null, '##all', 'Pier ##a##b'].map(extractCaption)).toEqual(['No caption', '##all', 'Pier ']);
  expect(formatCaptionToLength('ab🍋def', 3)).toBe('"ab🍋…"');
  expect(formatCaptionToLength('abc', 3, true)).toBe('abc');
  expect(getLocationText('Porto', '')).toBe('Unknown Location');
});

test('an invalid frame is not stored, and an unknown type falls back to the default', () => {
  expect(() => addFrameData('ROUND', '', '', 1, 0.6, 2)).toThrow('borderRadius cannot be greater than 0.5');
  expect(getFrameInfo('ROUND').gltf).toMatch(/\/v2\/frames\/woodRounded\/obj_Frame_Rounded_Wood\.gltf$/);
});
