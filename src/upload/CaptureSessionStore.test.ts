import { afterEach, expect, test, vi } from 'vitest';
import { files } from '#/platform/files';
import { geolocation } from '#/platform/geolocation';
import type { Position } from '#/platform/geolocation/types';
import { store as storage } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { type CaptureSessionInputs, CaptureSessionStore } from './CaptureSessionStore';

let runs = 0;

afterEach(() => vi.useRealTimers());

function start(inputs: Partial<CaptureSessionInputs> = {}) {
  const sessionDataDir = `${files.documents}/sessions-${++runs}/`;
  const make = (...ids: string[]) =>
    new CaptureSessionStore({
      fileSystem: files,
      sessionDataDir,
      storage,
      getUserIDs: async () => (ids.length ? ids : ['me']),
      async beginVideoMapping(video, sensors) {
        await files.write(video, 'video');
        await files.write(sensors, 'poses!');
      },
      endVideoMapping: async () => {},
      ...inputs,
    });
  return { sessionDataDir, store: make(), make };
}

const stored = async (identifier: string) => JSON.parse((await storage.get(identifier)) ?? 'null');

test('a capture counts its frames, ends, and is restored after a restart', async () => {
  replace(geolocation, { getCurrentPosition: async () => ({ latitude: 52, longitude: 13 }) });
  const persist = vi.fn(async () => {});
  const { store, make } = start({ fileSystem: { ...files, persist } });
  await store._initialize();
  const identifier = await store.beginMapping();
  expect(store.getSessions()).toMatchObject([{ identifier, state: 'IN_PROGRESS', error: null }]);
  for (const progress of [0, 1, 1, 2]) store.updateFrameCount({ progress, nativeHandle: -1 });
  await store.endMapping();
  expect(persist).toHaveBeenCalled();
  store.updateFrameCount({ progress: 9, nativeHandle: -1 });
  await store.updateSpaceCreationState(identifier, { name: 'Court' });
  const record = { latitude: 52, longitude: 13, name: 'Court', numFrames: 2, videoSize: 5, protoSize: 6 };
  expect(await stored(identifier)).toMatchObject(record);

  const next = make();
  await next._initialize();
  expect(next.getSessions()).toMatchObject([
    { identifier, state: 'NOT_UPLOADING', spaceCreationState: record },
  ]);
});

test('captures keep the order in which they were made after a restart', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const list = async (folder: string) => (await files.list(folder)).sort((a, b) => order(b) - order(a));
  const { store, make } = start({ fileSystem: { ...files, list } });
  const made: string[] = [];
  const order = (identifier: string) => made.indexOf(identifier);
  for (const time of [1, 2, 3]) {
    vi.setSystemTime(time);
    made.push(await store.beginMapping());
    await store.endMapping();
  }
  const next = make();
  await next._initialize();
  expect(next.getSessions().map(({ identifier }) => identifier)).toEqual(made);
});

test.each([
  ['both fields', [{ name: 'Court' }, { numFrames: 7 }], { name: 'Court', numFrames: 7 }],
  ['the later value of a field', [{ name: 'Court' }, { name: 'Yard' }], { name: 'Yard' }],
  ['nothing of a failed write', [{ name: 'lost' }, { numFrames: 7 }], { name: null, numFrames: 7 }],
])('concurrent record updates keep %s', async (_, changes, result) => {
  replace(geolocation, {
    getCurrentPosition: async () => {
      throw new Error('indoors');
    },
  });
  const set = (key: string, value: string) =>
    value.includes('lost') ? Promise.reject(new Error('full')) : storage.set(key, value);
  const { store } = start({ storage: { ...storage, set } });
  const identifier = await store.beginMapping();
  await Promise.allSettled(changes.map((change) => store.updateSpaceCreationState(identifier, change)));
  expect(store.getSpaceCreationState(identifier)).toMatchObject(result);
  expect(await stored(identifier)).toEqual(store.getSpaceCreationState(identifier));
  expect(await stored(identifier)).not.toHaveProperty('latitude');
});

test('restoring uses the default for unreadable records, and keeps a capture that started meanwhile', async () => {
  let release = () => {};
  const started = new Promise<void>((resolve) => {
    release = resolve;
  });
  const list = (folder: string) => started.then(() => files.list(folder));
  const { store, sessionDataDir } = start({ fileSystem: { ...files, list } });
  await files.write(`${sessionDataDir}torn/video.mp4`, 'x');
  await storage.set('torn', '{"name":');
  // A capture that was killed in its first seconds.
  await files.write(`${sessionDataDir}empty/video.mp4`, '');
  const search = store._initialize();
  const identifier = await store.beginMapping();
  release();
  await search;
  const unknown = { sessionID: null, name: null, poi: null, latitude: 0, longitude: 0, uploadAsDpb: false };
  const sessions = store.getSessions().toSorted((a, b) => a.state.localeCompare(b.state));
  expect(sessions).toEqual([
    expect.objectContaining({ identifier, state: 'IN_PROGRESS' }),
    expect.objectContaining({ identifier: 'torn', spaceCreationState: unknown }),
  ]);
});

test('a capture is shown to nobody but the user who made it, and deleted with their account', async () => {
  const { make, sessionDataDir } = start();
  await files.write(`${sessionDataDir}earlier/video.mp4`, 'from a version without owners');
  const mine = make();
  const identifier = await mine.beginMapping();
  await mine.endMapping();
  const capturesOf = async (store: CaptureSessionStore) => {
    await store._initialize();
    return store.getSessions().map((session) => session.identifier);
  };
  const other = make('other');
  expect(await capturesOf(other)).toEqual(['earlier']);
  await other.deleteOwnSessions();
  // The first capture was made before the user's id was known.
  const again = make('id', 'me');
  expect((await capturesOf(again)).toSorted()).toEqual([identifier, 'earlier'].toSorted());
  await again.deleteOwnSessions();
  expect(await files.list(sessionDataDir.slice(0, -1))).toEqual(['earlier']);
});

test('what cannot be read hides no other capture, is not overwritten, and is read again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let isBroken = true;
  const get = async (key: string) => {
    if (key === 'locked' && isBroken) throw new Error('locked');
    return storage.get(key);
  };
  const list = vi.fn(files.list).mockRejectedValueOnce(new Error('busy'));
  const { store, sessionDataDir } = start({
    storage: { ...storage, get },
    fileSystem: { ...files, list },
  });
  for (const name of ['locked', 'open']) {
    await files.write(`${sessionDataDir}${name}/video.mp4`, 'video');
    await storage.set(name, JSON.stringify({ name, userID: 'me' }));
  }
  const names = () => store.getSessions().map(({ spaceCreationState: { name } }) => name);
  const waitForNames = (expected: unknown[]) =>
    vi.waitFor(() => {
      vi.advanceTimersByTime(60_000);
      expect(names()).toEqual(expected);
    });
  const stop = store.restore();
  await waitForNames([null, 'open']);
  await expect(store.updateSpaceCreationState('locked', { numFrames: 1 })).rejects.toThrow('locked');
  expect(await stored('locked')).toEqual({ name: 'locked', userID: 'me' });
  isBroken = false;
  await waitForNames(['locked', 'open']);
  stop();
});

test('a capture can be stopped while it is still starting', async () => {
  let find = (_: Position) => {};
  const position = new Promise<Position>((resolve) => {
    find = resolve;
  });
  replace(geolocation, { getCurrentPosition: () => position });
  const calls: string[] = [];
  const { store } = start({
    beginVideoMapping: async () => void calls.push('begin'),
    endVideoMapping: async () => void calls.push('end'),
  });
  const begun = store.beginMapping();
  const ended = store.endMapping();
  find({ latitude: 1, longitude: 2 });
  await Promise.all([begun, ended]);
  expect(calls).toEqual(['begin', 'end']);
  expect(store.getSessions()).toMatchObject([{ state: 'NOT_UPLOADING' }]);
});

test('a recording is listed only once it has ended, in another browser tab too', async () => {
  const { store, make } = start();
  const identifier = await store.beginMapping();
  const otherTab = make();
  await otherTab._initialize();
  expect(otherTab.getSessions()).toEqual([]);
  await store.updateSpaceCreationState(identifier, { name: 'Court' });
  await store.endMapping();
  await vi.waitFor(() =>
    expect(otherTab.getSessions()).toMatchObject([{ identifier, spaceCreationState: { name: 'Court' } }]),
  );
});

test('a change keeps what another tab has stored, and what this one knows of a lost record', async () => {
  const { store, make } = start();
  const identifier = await store.beginMapping();
  await store.endMapping();
  const otherTab = make();
  await otherTab._initialize();
  await store.updateSpaceCreationState(identifier, { name: 'Court' });
  await otherTab.updateSpaceCreationState(identifier, { published: true });
  const record = { userID: 'me', name: 'Court', published: true };
  expect(otherTab.getSpaceCreationState(identifier)).toMatchObject(record);
  expect(await stored(identifier)).toMatchObject(record);

  for (const lost of ['{"name":', '[]', '']) {
    await storage.set(identifier, lost);
    await otherTab.updateSpaceCreationState(identifier, { numFrames: 7 });
    expect(await stored(identifier), lost).toMatchObject({ ...record, numFrames: 7 });
  }
});

test('a capture is deleted once, with its folder and its record', async () => {
  const remove = vi.fn(files.remove);
  const { store, sessionDataDir } = start({ fileSystem: { ...files, remove } });
  const identifier = await store.beginMapping();
  await store.endMapping();
  await Promise.all([store.deleteSession(identifier), store.deleteSession(identifier)]);
  await store.deleteSession(identifier);
  expect(remove).toHaveBeenCalledTimes(1);
  expect(store.getSessions()).toMatchObject([{ state: 'DELETED' }]);
  expect(await files.exists(sessionDataDir + identifier)).toBe(false);
  expect(await storage.get(identifier)).toBeUndefined();

  const other = await store.beginMapping();
  await store.endMapping();
  remove.mockRejectedValueOnce(new Error('in use'));
  await store.deleteSession(other);
  expect(store.getSessions()[1]).toMatchObject({ state: 'DELETION_FAILED', error: 'in use' });
  store.resetSession(other);
  expect(store.getSessions()[1]).toMatchObject({ state: 'NOT_UPLOADING', error: null });
  await expect(store.deleteSession('nobody')).rejects.toThrow("Couldn't find identifier nobody");
  expect(store.findIdentifierForSessionID(null)).toBeNull();
});
