import { expect, test, vi } from 'vitest';
import { ARActionCreators } from '#/app/store/ar';
import { createAppStore } from '#/app/store/store';
import { appState } from '#/platform/appState';
import { makeEmitter } from '#/platform/ar/emitter';
import { replace } from '#/platform/testing/replace';
import { syncARState } from './syncARState';

const CAPTURE = '3fa85f64-5717-4562-b3fc-2c963f66afa6';

test('uploads of numbered sessions are tracked; capture folders are never touched', async () => {
  const emitter = makeEmitter();
  const store = createAppStore();
  const remove = vi.fn(async () => {});
  const view = { getEmitter: () => emitter, startARWithConfiguration: vi.fn(), stopAR: vi.fn() };
  syncARState(store, view, { list: async () => ['7', CAPTURE], remove });
  await vi.waitFor(() => expect(store.getState().upload.sessions).toMatchObject([{ id: 7 }]));
  for (const sessionId of ['7', CAPTURE]) {
    emitter.emit('UPLOAD_STATE_CHANGE', { type: 'UPLOAD_PROGRESS', sessionId, progress: 0.5 });
    expect(store.getState().upload.sessions).toEqual([{ id: 7, state: 'UPLOADING', progress: 0.5 }]);
  }
  for (const sessionId of ['7', CAPTURE]) {
    emitter.emit('UPLOAD_STATE_CHANGE', { type: 'UPLOAD_FINISHED', sessionId, success: true });
  }
  expect(store.getState().upload.sessions).toEqual([]);
  expect(remove.mock.calls).toEqual([[expect.stringMatching(/\/sessions\/7$/)]]);
});

test('the camera is on while the store asks for it and the app is in the foreground', () => {
  let [state, notify] = ['active', () => {}];
  replace(appState, {
    current: () => state as 'active',
    onChange(listener) {
      notify = () => listener(state as 'active');
      return () => {};
    },
  });
  const store = createAppStore();
  const view = { getEmitter: makeEmitter, startARWithConfiguration: vi.fn(), stopAR: vi.fn() };
  syncARState(store, view, { list: async () => [], remove: async () => {} });
  const calls = () => [view.startARWithConfiguration.mock.calls.length, view.stopAR.mock.calls.length];
  store.dispatch(ARActionCreators.setARState(true));
  expect(calls()).toEqual([1, 0]);
  for (const next of ['background', 'active']) {
    state = next;
    notify();
  }
  expect(calls()).toEqual([2, 1]);
  store.dispatch(ARActionCreators.setARState(false));
  expect(calls()).toEqual([2, 2]);
});
