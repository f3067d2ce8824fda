import { expect, test, vi } from 'vitest';
import { centeredRegion, moveRegion, zoomRegion } from './cropRegion';
import { uploadImage } from './uploadImage';

const IMAGE = { width: 3000, height: 4000 };
const START = centeredRegion(IMAGE);
const pinch = (x: number, y: number, spread = 0) => ({ x, y, spread });

test.each([
  ['a drag follows the finger', pinch(0.5, 0.5), pinch(0.5, 0.6), { x: 0, y: 200, side: 3000 }],
  ['a drag stops at the edge', pinch(1, 1), pinch(0, 0), { x: 0, y: 1000, side: 3000 }],
  [
    'a pinch keeps the pixel between the fingers',
    pinch(1, 0, 50),
    pinch(1, 0, 100),
    { x: 1500, y: 500, side: 1500 },
  ],
  [
    'a pinch stops at the whole width',
    pinch(0.5, 0.5, 100),
    pinch(0.5, 0.5, 10),
    { x: 0, y: 500, side: 3000 },
  ],
])('%s', (_, from, to, region) => expect(moveRegion(IMAGE, START, from, to)).toEqual(region));

test('the zoom is limited', () => expect(zoomRegion(IMAGE, START, 1000).side).toBe(375));

test.each([
  [[{}, { s3_key: 'key' }], 'key'],
  [[new Error('down'), { s3_key: 'key' }], 'key'],
  [[new Error('down'), new Error('down'), { s3_key: 'key' }], ''],
])('an upload is tried twice (%#)', async (responses, key) => {
  const createAsset = vi.fn();
  for (const response of responses) {
    createAsset.mockImplementationOnce(() =>
      response instanceof Error ? Promise.reject(response) : response,
    );
  }
  expect(await uploadImage({ createAsset }, 'base64')).toBe(key);
});
