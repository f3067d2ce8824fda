import { expect, test, vi } from 'vitest';
import type { WorldHit } from '#/platform/ar/types';
import { images } from '#/platform/images';
import { replace } from '#/platform/testing/replace';
import { Transform, type WorldcastResult } from '#/runtime';
import { MockOXLView } from '../mocks/MockOXLView';
import type { ARSessionInterface, LocalizedAnchors } from './arSession';
import { NativeAR } from './NativeAR';
import { NativeLocalStorage } from './NativeLocalStorage';
import { NativeUtils } from './NativeUtils';

const POSE = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 5, 6, 7, 1];

test('casts report the alignment of the plane they hit', () => {
  const anchors = [
    { type: 'PLANE', props: { alignment: 'horizontal' } },
    { type: 'PLANE', props: { alignment: 'vertical' } },
    { type: 'PLANE', props: { alignment: 'sloping' } },
    undefined,
  ] as WorldHit['anchor'][];
  const hits = anchors.map((anchor) => ({ type: 1, worldTransform: POSE, distance: 2, anchor }));
  const ar = new NativeAR({ worldcast: (_point, _flags, callback) => callback(hits) }, null);
  const results: WorldcastResult[] = [];
  ar.worldcast({ x: 0, y: 0 }, 33, (found) => results.push(...found));
  expect(results.map(({ alignment }) => alignment)).toEqual(['Horizontal', 'Vertical', 'None', 'None']);
  expect(results[0]?.worldTransform.elements).toEqual(POSE);
});

test('coordinate systems and their poses come from the AR session, if there is one', () => {
  const withoutSession = new NativeAR(MockOXLView, null);
  expect([withoutSession.globalCoordinateSystem(), withoutSession.localCoordinateSystem()]).toEqual([
    'MAP',
    'SCENE',
  ]);

  let localize: (anchors: LocalizedAnchors) => void = () => {};
  const session: ARSessionInterface = {
    createAnchor: () => 'anchor',
    globalCoordinateSystem: () => 'map 1',
    localCoordinateSystem: () => 'device 1',
    emitter: {
      on(_event, listener) {
        localize = listener;
      },
    },
  };
  const ar = new NativeAR(MockOXLView, session);
  const onTracking = vi.fn();
  const transform = new Transform();
  ar.onTrackingUpdated(onTracking);
  localize({ from: 'map 1', to: 'device 1', transform });
  ar.removeTrackingUpdated(onTracking);
  localize({ from: 'map 1', to: 'device 1', transform });
  expect(onTracking.mock.calls).toEqual([['map 1', 'device 1', transform]]);
});

test.each([
  [undefined, { width: 500, height: 250 }],
  [0, { width: 500, height: 250 }],
  [0.5, { width: 250, height: 125 }],
])('an image region at scale %s', async (scale, size) => {
  const crop = vi.fn(async () => 'part');
  replace(images, { size: async () => ({ width: 1000, height: 500 }), crop });
  const utils = new NativeUtils({ ...MockOXLView, takeSnapshot: async () => '' }, false);
  expect(await utils.resizeImage('whole', { x: 0.25, y: 0.5, width: 0.5, height: 0.5 }, scale)).toBe('part');
  expect(crop).toHaveBeenCalledWith('whole', { x: 250, y: 250, width: 500, height: 250 }, size);
});

test('local storage persists strings', async () => {
  const storage = new NativeLocalStorage();
  await storage.set('seen', '');
  expect(await storage.get('seen')).toBe('');
  await storage.delete('seen');
  await expect(storage.get('seen')).rejects.toThrow("Key doesn't exist: seen");
});
