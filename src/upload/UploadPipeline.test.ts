import { dirname } from 'node:path';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { type SpaceCreationState, UNKNOWN_CAPTURE } from '#/core/types/UploadSession';
import { files } from '#/platform/files';
import { locks } from '#/platform/locks';
import { store as storage } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { transcoder } from '#/platform/transcoder';
import { zip } from '#/platform/zip';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { signIn, startTestService, until } from '../../service/testing/testService';
import { video as sampleVideo } from '../../service/testing/upload';
import { type CaptureSessionInputs, CaptureSessionStore } from './CaptureSessionStore';
import { requireSpace } from './requireSpace';
import { spaceInputOf } from './spaceInputOf';
import { UploadManager } from './UploadManager';
import { type UploadInputs, UploadPipeline } from './UploadPipeline';
import type { UploadStateChangeEvent } from './UploadStateChangeEvent';
import { zipAndRetry } from './zipAndRetry';

const POI = { id: 'p', name: 'Old yard', latitude: 52, longitude: 13, city: 'Berlin', state: 'BE' };
const PLACE = { id: 'q', name: 'Old yard', latitude: 52, longitude: 13, address: 'Yard 1' };

type Client = Pick<HalcyraClient, 'getUploadSensorPackUrl' | 'getAuthHeader'>;
const fakeClient: Client = { getUploadSensorPackUrl: async (key) => key, getAuthHeader: async () => 'token' };

let runs = 0;

afterEach(() => vi.useRealTimers());

function deferred() {
  let resolve = () => {};
  let reject = (_: Error) => {};
  const promise = new Promise<void>((...settle) => {
    [resolve, reject] = settle;
  });
  return { promise, resolve, reject };
}

/** Replaces the file transfer with one that the test settles. */
function holdTransfers() {
  const transfers: Array<
    ReturnType<typeof deferred> & { url: string; signal?: AbortSignal; onProgress(fraction: number): void }
  > = [];
  // An aborted transfer is not repeated, but its load lasts until the transfer settles.
  onTestFinished(() => {
    for (const { reject } of transfers) reject(new Error('The test is over'));
  });
  replace(files, {
    upload(_path, url, _headers, onProgress, signal) {
      const transfer = { ...deferred(), url, signal, onProgress };
      transfers.push(transfer);
      return transfer.promise;
    },
  });
  return transfers;
}

/** A capture that is ready for upload, and its pipeline. */
async function start(inputs: Partial<UploadInputs> = {}, client = fakeClient) {
  const sessionDataDir = `${files.documents}/uploads-${++runs}/`;
  let lastVideo = '';
  const storeInputs: CaptureSessionInputs = {
    fileSystem: files,
    sessionDataDir,
    storage,
    getUserIDs: async () => [],
    async beginVideoMapping(video, sensors) {
      lastVideo = video;
      await files.write(video, sampleVideo);
      await files.write(sensors, '{"place":"courtyard"}\n');
    },
    endVideoMapping: () => files.append(lastVideo, ''),
  };
  const store = new CaptureSessionStore(storeInputs);
  const identifier = await store.beginMapping();
  await store.endMapping();
  await store.updateSpaceCreationState(identifier, { name: 'Court', poi: POI, place: PLACE });

  const listeners = new Set<(event: never) => void>();
  const emitter = {
    addListener: (_: string, listener: (event: never) => void) => {
      listeners.add(listener);
      return { remove: () => void listeners.delete(listener) };
    },
    emit: (_: string, event?: unknown) => {
      for (const listener of listeners) listener(event as never);
    },
  };
  const all: UploadInputs = {
    sessionDataDir,
    analytics: { logEvent: () => {} },
    createSpace: async () => {},
    enableSpaceCreateWithoutPOI: false,
    retryZip: false,
    iOSMultiPartUpload: false,
    ...inputs,
  };
  const openPipeline = (opened: CaptureSessionStore) => {
    const pipeline = new UploadPipeline(opened, new UploadManager(emitter, client), () => all);
    const unsubscribe = pipeline.subscribe();
    // A transfer that is still scheduled would start in the next test.
    onTestFinished(unsubscribe);
    return { pipeline, unsubscribe };
  };
  const { pipeline, unsubscribe } = openPipeline(store);
  const session = () => store.getSessions()[0];
  const emit = (event: Omit<UploadStateChangeEvent, 'sessionId'>, sessionId = sessionID()) =>
    emitter.emit('', { sessionId, ...event });
  const sessionID = () => store.getSpaceCreationState(identifier).sessionID ?? '';
  const openTab = async () => {
    const tabStore = new CaptureSessionStore(storeInputs);
    await tabStore._initialize();
    return { store: tabStore, pipeline: openPipeline(tabStore).pipeline };
  };
  /** The store after logging out and in again. */
  const restart = async () => {
    unsubscribe();
    return (await openTab()).store;
  };
  return {
    store,
    pipeline,
    identifier,
    session,
    sessionID,
    emit,
    openTab,
    restart,
    folder: sessionDataDir + identifier,
  };
}

test('a capture becomes a space once the service accepts it, and only then is deleted', async () => {
  const { url } = await startTestService();
  const user = await signIn(url, 'newcomer');
  // Node.js has no XMLHttpRequest.
  replace(files, {
    async upload(path, to, headers) {
      const response = await fetch(to, { method: 'PUT', headers, body: await files.read(path) });
      if (!response.ok) throw new Error(`status ${response.status}`);
    },
  });
  const client = HalcyraClient.create(`${url}/api/`);
  client.registerHeaders({ Authorization: user.token });
  const create = `mutation ($input: SpaceInput!) {
    spaceCreate(input: $input) { node { id } userErrors { message } }
  }`;
  let id = '';
  const createSpace = async (capture: SpaceCreationState) => {
    const input = spaceInputOf(capture, false);
    id = input.id;
    requireSpace((await user.graphql(create, { input })).data.spaceCreate);
  };
  const { store, pipeline, identifier, session, folder } = await start({ createSpace }, client);

  await store.updateSpaceCreationState(identifier, { place: { ...PLACE, name: 'x'.repeat(10_000) } });
  await pipeline.initiateUpload(identifier);
  expect(session()).toMatchObject({ state: 'FAILED', refusal: 'The name of this place is too long.' });
  expect(await files.exists(`${folder}/video.mp4`)).toBe(true);

  await store.updateSpaceCreationState(identifier, { place: PLACE });
  pipeline.resetSession(identifier);
  const states: string[] = [];
  store.subscribe(() => states.push(session()?.state ?? ''));
  await pipeline.initiateUpload(identifier);
  await until(() => session()?.state === 'FINISHED');
  expect([...new Set(states)]).toEqual([
    ...['PROVISIONING_SESSION', 'CREATING_SPACE', 'INITIATING', 'SENSOR_ZIP', 'SENSOR_UPLOAD'],
    ...['BLOCKING_UPLOAD', 'UPLOADING', 'DELETING', 'FINISHED'],
  ]);
  expect(await files.exists(folder)).toBe(false);
  const state = async () =>
    (await user.graphql(`{ getSpaceByID(id: "${id}") { node { state privacy } } }`)).data.getSpaceByID.node;
  expect(await until(async () => (await state()).state === 'SPACE_COMPLETE' && state())).toMatchObject({
    privacy: 'PRIVATE',
  });
});

test('a space has no position if its capture has no stored record', () => {
  const capture = { ...UNKNOWN_CAPTURE, name: 'Court', sessionID: 's' };
  expect(spaceInputOf(capture, true)).not.toHaveProperty('latitude');
  expect(spaceInputOf({ ...capture, latitude: 0, longitude: 9 }, true)).toMatchObject({ latitude: 0 });
});

test('a capture is neither uploaded nor deleted while its recorder writes', async () => {
  holdTransfers();
  const createSpace = vi.fn(async () => {});
  const { store, pipeline, folder } = await start({ createSpace });
  const record = async () => {
    const identifier = await store.beginMapping();
    await store.updateSpaceCreationState(identifier, { name: 'Court', poi: POI, place: PLACE });
    return identifier;
  };
  const identifier = await record();
  const uploading = pipeline.initiateUpload(identifier);
  await until(() => store.getSession(identifier).state === 'PROVISIONING_SESSION');
  expect(createSpace).not.toHaveBeenCalled();
  await store.endMapping();
  await uploading;
  expect(store.getSession(identifier).state).toBe('SENSOR_UPLOAD');

  const other = await record();
  const deleting = pipeline.deleteSession(other);
  await store.endMapping();
  await deleting;
  expect(await files.exists(`${dirname(folder)}/${other}`)).toBe(false);
});

test('a failure is reported, and the capture stays on the device', async () => {
  const refused = async () => {
    throw new Error('refused');
  };
  const unnamed = await start();
  await unnamed.store.updateSpaceCreationState(unnamed.identifier, { poi: null });
  await expect(unnamed.pipeline.initiateUpload(unnamed.identifier)).rejects.toThrow('a name and poi!');
  expect(unnamed.session()?.state).toBe('NOT_UPLOADING');

  for (const { pipeline, identifier, session, folder } of [
    await start({ createSpace: refused }),
    await start({}, { ...fakeClient, getUploadSensorPackUrl: refused }),
  ]) {
    await pipeline.initiateUpload(identifier);
    expect(session()).toMatchObject({ state: 'FAILED', error: 'Failure in initiation: refused' });
    expect(await files.exists(`${folder}/video.mp4`)).toBe(true);
  }

  replace(files, { upload: refused });
  const lost = await start();
  await lost.pipeline.initiateUpload(lost.identifier);
  await until(() => lost.session()?.state === 'FAILED');
  expect(lost.session()?.error).toBe('refused');
});

test('events of an abandoned attempt neither change nor delete the capture', async () => {
  holdTransfers();
  const { pipeline, identifier, session, sessionID, emit, folder } = await start();
  await pipeline.initiateUpload(identifier);
  const first = sessionID();
  pipeline.resetSession(identifier);
  emit({ type: 'UPLOAD_FINISHED', success: true }, first);
  expect(session()?.state).toBe('NOT_UPLOADING');
  await pipeline.initiateUpload(identifier, 'anchor');
  emit({ type: 'UPLOAD_FINISHED', success: true }, first);
  emit({ type: 'UPLOAD_PROGRESS', progress: 0.5 });
  expect(session()).toMatchObject({ state: 'SENSOR_UPLOAD', progress: 0.5 });
  expect(sessionID()).not.toBe(first);
  expect(await files.exists(folder)).toBe(true);
});

test.each([
  ['that fails twice', 2, 3, 'SENSOR_UPLOAD'],
  ['that fails three times', 3, undefined, 'FAILED'],
])('zipping %s is retried, up to three attempts', async (_, failures, nAttempts, state) => {
  let calls = 0;
  const { zip: pack } = zip;
  replace(zip, {
    zip: async (...files) => {
      calls += 1;
      if (calls <= failures) throw new Error('torn');
      return pack(...files);
    },
  });
  holdTransfers();
  const logEvent = vi.fn();
  const { pipeline, identifier, session } = await start({ retryZip: true, analytics: { logEvent } });
  await pipeline.initiateUpload(identifier);
  expect(session()?.state).toBe(state);
  const counted = logEvent.mock.calls.find(([name]) => name === 'upload_zip_duration');
  expect(counted?.[1].nAttempts).toBe(nAttempts);
});

test('zipping times out even when the archiver ignores the abort', async () => {
  vi.useFakeTimers();
  replace(zip, { zip: () => new Promise(() => {}) });
  const result = zipAndRetry('a', 'b').catch((error) => error.message);
  await vi.advanceTimersByTimeAsync(180_000);
  expect(await result).toBe('Zipping file timeout');
});

test('a retry is not disturbed by an attempt that still waits for its space', async () => {
  const transfers = holdTransfers();
  const firstSpace = deferred();
  const createSpace = vi.fn(async () => {}).mockReturnValueOnce(firstSpace.promise);
  const { pipeline, identifier, session, sessionID, folder } = await start({ createSpace });
  const first = pipeline.initiateUpload(identifier);
  await until(() => createSpace.mock.calls.length);
  await pipeline.initiateUpload(identifier);
  firstSpace.resolve();
  await first;
  await until(() => transfers.length);
  transfers[0]?.resolve();
  await until(() => session()?.state === 'UPLOADING');
  expect(transfers.map(({ url }) => url)).toEqual(
    ['sensor_capture_proto.dpb.zip', 'video.mp4'].map((name) => `video_upload/${sessionID()}/${name}`),
  );
  expect(await files.exists(folder)).toBe(true);
});

test('a capture that two tabs upload becomes one space', async () => {
  const transfers = holdTransfers();
  const createSpace = vi.fn(async () => {});
  const { pipeline, identifier, session, openTab } = await start({ createSpace });
  const other = await openTab();
  await pipeline.initiateUpload(identifier);
  const second = other.pipeline.initiateUpload(identifier);
  for (const count of [1, 2]) {
    await until(() => transfers.length === count);
    transfers[count - 1]?.resolve();
  }
  await second;
  expect(session()?.state).toBe('FINISHED');
  expect(createSpace).toHaveBeenCalledTimes(1);
  expect(other.store.getSessions()).toEqual([]);
});

test('an upload that is given up while it waits for another tab leaves the capture unlocked', async () => {
  holdTransfers();
  const { pipeline, identifier, openTab } = await start();
  const other = await openTab();
  await pipeline.initiateUpload(identifier);
  const waiting = other.pipeline.initiateUpload(identifier);
  other.pipeline.resetSession(identifier);
  pipeline.resetSession(identifier);
  await waiting;
  expect(await locks.isHeld(identifier)).toBe(false);
});

test('the video is uploaded once it is converted to a format that phones play', async () => {
  const transfers = holdTransfers();
  const conversion = deferred();
  const makePlayable = vi.fn(() => conversion.promise);
  replace(transcoder, { makePlayable });
  const { pipeline, identifier, session, folder } = await start();
  await pipeline.initiateUpload(identifier);
  await until(() => transfers.length);
  transfers[0]?.resolve();
  await until(() => session()?.state === 'BLOCKING_UPLOAD');
  expect(makePlayable).toHaveBeenCalledExactlyOnceWith(
    `${folder}/video.mp4`,
    expect.any(Function),
    expect.any(AbortSignal),
  );
  expect(transfers).toHaveLength(1);
  conversion.resolve();
  await until(() => transfers.length === 2);
});

test('logging out aborts the transfer, and the next pipeline ignores its events', async () => {
  const transfers = holdTransfers();
  const { pipeline, identifier, emit, restart } = await start();
  await pipeline.initiateUpload(identifier);
  await until(() => transfers.length);
  const next = await restart();
  emit({ type: 'UPLOAD_FINISHED', success: true });
  expect(next.getSessions()).toMatchObject([{ state: 'NOT_UPLOADING' }]);
  expect(transfers[0]?.signal?.aborted).toBe(true);
});

test.each(['CREATING_SPACE', 'SENSOR_UPLOAD'])('a capture deleted in %s stays deleted', async (state) => {
  const pending = deferred();
  const upload = vi.fn(() => pending.promise);
  replace(files, { upload });
  const createSpace = async () => state === 'CREATING_SPACE' && pending.promise;
  const { pipeline, identifier, session } = await start({ createSpace });
  const started = pipeline.initiateUpload(identifier);
  await until(() => (state === 'SENSOR_UPLOAD' ? upload.mock.calls.length : session()?.state === state));
  await pipeline.deleteSession(identifier);
  pending.reject(new Error('lost'));
  await Promise.allSettled([started, pending.promise]);
  expect(session()).toMatchObject({ state: 'DELETED', error: null });
});

test('a transfer fails after 60 s without progress, and is aborted', async () => {
  const transfers = holdTransfers();
  const { pipeline, identifier, session } = await start();
  await pipeline.initiateUpload(identifier);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await vi.waitUntil(() => transfers.length);
  await vi.advanceTimersByTimeAsync(40_000);
  transfers[0]?.onProgress(0.5);
  await vi.advanceTimersByTimeAsync(40_000);
  expect(session()?.state).toBe('SENSOR_UPLOAD');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(session()).toMatchObject({ state: 'FAILED', error: 'The upload stalled' });
  expect(transfers[0]?.signal?.aborted).toBe(true);
});

test('a file is sent again if only the response was lost, since it may be stored', async () => {
  const transfers = holdTransfers();
  const { pipeline, identifier, session } = await start();
  await pipeline.initiateUpload(identifier);
  await until(() => transfers.length);
  transfers[0]?.onProgress(1);
  transfers[0]?.reject(new Error('lost'));
  await until(() => transfers.length === 2);
  expect(transfers[1]?.url).toBe(transfers[0]?.url);
  transfers[1]?.onProgress(1);
  transfers[1]?.reject(Object.assign(new Error('refused'), { status: 403 }));
  await until(() => session()?.state === 'FAILED');
  expect(session()).toMatchObject({ error: 'refused' });
});

test('a file whose response is always lost is not sent without end', async () => {
  const transfers = holdTransfers();
  const { pipeline, identifier, session } = await start();
  await pipeline.initiateUpload(identifier);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (let count = 1; count <= 3; count++) {
    await vi.waitUntil(() => transfers.length === count);
    transfers[count - 1]?.onProgress(1);
    transfers[count - 1]?.reject(new Error('lost'));
    await vi.advanceTimersByTimeAsync(10_000);
  }
  expect(transfers).toHaveLength(3);
  expect(session()).toMatchObject({ state: 'FAILED', error: 'lost' });
});

test('a transfer that ended while the phone was locked has not stalled', async () => {
  const transfers = holdTransfers();
  const { pipeline, identifier, session } = await start();
  await pipeline.initiateUpload(identifier);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await vi.waitUntil(() => transfers.length);
  // After the phone is unlocked, overdue timers fire before the result is reported.
  await vi.runOnlyPendingTimersAsync();
  transfers[0]?.resolve();
  await vi.waitUntil(() => transfers.length === 2);
  expect(session()).toMatchObject({ state: 'UPLOADING', error: null });
});

test('an upload succeeds although analytics throws', async () => {
  replace(files, { upload: async () => {} });
  const logEvent = () => {
    throw new Error('broken');
  };
  const { pipeline, identifier, session } = await start({ analytics: { logEvent } });
  await pipeline.initiateUpload(identifier);
  expect(session()?.state).toBe('SENSOR_UPLOAD');
  await until(() => session()?.state === 'FINISHED');
});
