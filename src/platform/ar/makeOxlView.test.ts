import { expect, test, vi } from 'vitest';
import { screen } from '#/platform/screen';
import { replace } from '#/platform/testing/replace';
import { makeEmitter } from './emitter';
import { makeOxlView } from './makeOxlView';
import type { ArModule } from './types';
import { unavailableModule } from './unavailableModule';

test('queries the module in window pixels and skips the callback on failure', async () => {
  replace(screen, { window: () => ({ width: 400, height: 800, fontScale: 1 }) });
  const worldcast = vi.fn(async (x: number) => {
    if (x < 0) throw new Error('outside');
    return [];
  });
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const view = makeOxlView({ worldcast } as Partial<ArModule> as ArModule, makeEmitter, true);
  const callback = vi.fn();
  for (const point of [
    { x: 0, y: 0 },
    { x: 1, y: 1 },
    { x: -2, y: 0 },
  ])
    view.worldcast(point, 33, callback);
  await vi.waitFor(() => expect(warn).toHaveBeenCalled());
  expect(worldcast.mock.calls).toEqual([
    [200, 400, 33],
    [400, 0, 33],
    [-200, 400, 33],
  ]);
  expect(callback).toHaveBeenCalledTimes(2);
  warn.mockRestore();
});

test('emit calls listeners synchronously, even as they subscribe and unsubscribe', () => {
  const emitter = makeEmitter();
  const { onKeyframeAccepted } = makeOxlView({} as ArModule, () => emitter, true);
  const calls: string[] = [];
  const first = onKeyframeAccepted(() => {
    calls.push('first');
    first.remove();
    first.remove();
  });
  onKeyframeAccepted(() => calls.push('second'));
  emitter.emit('TARSEN_KEYFRAME_ACCEPTED');
  emitter.emit('TARSEN_KEYFRAME_ACCEPTED');
  expect(calls).toEqual(['first', 'second', 'second']);
});

test('a device without AR renders nothing and reports why the camera is off', async () => {
  const emitter = makeEmitter();
  const view = makeOxlView(unavailableModule('too old', emitter.emit), () => emitter, false);
  const reasons: string[] = [];
  view.onDidFailWithError(({ message }) => reasons.push(message));
  view.startARWithConfiguration();
  await view.updateView('room', '', '');
  await expect(view.takeSnapshot()).rejects.toThrow('too old');
  expect(reasons).toEqual(['too old']);
});
