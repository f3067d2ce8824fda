import { expect, test, vi } from 'vitest';
import type { SpaceCreationState } from '#/core/types/UploadSession';
import { files } from '#/platform/files';
import { store as storage } from '#/platform/store';
import { replace } from '#/platform/testing/replace';
import { zip } from '#/platform/zip';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { signIn, startTestService, until } from '../../service/testing/testService';
import { video as sampleVideo } from '../../service/testing/upload';
import { CaptureSessionStore } from './CaptureSessionStore';
import { spaceInputOf } from './spaceInputOf';
import { UploadManager } from './UploadManager';
import { type UploadInputs, UploadPipeline } from './UploadPipeline';
import type { UploadStateChangeEvent } from './UploadStateChangeEvent';
import { zipAndRetry } from './zipAndRetry';

const POI = { id: 'p', name: 'Old yard', latitude: 52, longitude: 13, city: 'Berlin', state: 'BE' };
const PLACE = { id: 'q', name: 'Old yard', latitude: 52, longitude: 13, address: 'Yard 1' };

type Client = Pick<HalcyraClient, 'getUploadSensorPackUrl' | 'getAuthHeader'>;
const nowhere: Client = { getUploadSensorPackUrl: async (key) => key, getAuthHeader: async () => 'token' };

let runs = 0;

/** A capture that is ready to be sent, and what sends it. */
async function start(inputs: Partial<UploadInputs> = {}, client = nowhere) {
  const sessionDataDir = `${files.documents}/uploads-${++runs}/`;
  const store = new CaptureSessionStore({
    fileSystem: files,
    sessionDataDir,
    storage,
    async beginVideoMapping(video, sensors) {
      await files.write(video, sampleVideo);
      await files.write(sensors, '{"place":"courtyard"}\n');
    },
    endVideoMapping: async () => {},
  });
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
  const pipeline = new UploadPipeline(store, new UploadManager(emitter, client), () => all);
  pipeline.listen();
  const session = () => store.getSessions()[0];
  const tell = (event: Omit<UploadStateChangeEvent, 'sessionId'>, sessionId = sessionID()) =>
    emitter.emit('', { sessionId, ...event });
  const sessionID = () => store.getSpaceCreationState(identifier).sessionID ?? '';
  return { store, pipeline, identifier, session, sessionID, tell, folder: sessionDataDir + identifier };
}

test('a capture becomes a space of the service, and only then leaves the device', async () => {
  const { url } = await startTestService();
  const person = await signIn(url, 'newcomer');
  // This place to run in has no way to send files that tells how far it is.
  replace(files, {
    async upload(path, to, headers) {
      const answer = await fetch(to, { method: 'PUT', headers, body: await files.read(path) });
      if (!answer.ok) throw new Error(`answered with ${answer.status}`);
    },
  });
  const client = HalcyraClient.create(`${url}/api/`);
  client.registerHeaders({ Authorization: person.token });
  const create = 'mutation ($input: SpaceInput!) { spaceCreate(input: $input) { node { id } } }';
  let id = '';
  const createSpace = async (capture: SpaceCreationState) => {
    const input = spaceInputOf(capture, false);
    id = input.id;
    await person.graphql(create, { input });
  };
  const { store, pipeline, identifier, session, folder } = await start({ createSpace }, client);
  const states: string[] = [];
  store.onChange(() => states.push(session()?.state ?? ''));

  await pipeline.initiateUpload(identifier);
  await until(() => session()?.state === 'FINISHED');
  expect([...new Set(states)]).toEqual([
    ...['PROVISIONING_SESSION', 'CREATING_SPACE', 'INITIATING', 'SENSOR_ZIP', 'SENSOR_UPLOAD'],
    ...['BLOCKING_UPLOAD', 'UPLOADING', 'DELETING', 'FINISHED'],
  ]);
  expect(await files.exists(folder)).toBe(false);
  const state = async () =>
    (await person.graphql(`{ getSpaceByID(id: "${id}") { node { state privacy } } }`)).data.getSpaceByID.node;
  expect(await until(async () => (await state()).state === 'SPACE_COMPLETE' && state())).toMatchObject({
    privacy: 'PRIVATE',
  });
});

test('what goes wrong is told, and the capture stays', async () => {
  const refused = async () => {
    throw new Error('refused');
  };
  const unnamed = await start();
  await unnamed.store.updateSpaceCreationState(unnamed.identifier, { poi: null });
  await expect(unnamed.pipeline.initiateUpload(unnamed.identifier)).rejects.toThrow('a name and poi!');
  expect(unnamed.session()?.state).toBe('NOT_UPLOADING');

  for (const { pipeline, identifier, session, folder } of [
    await start({ createSpace: refused }),
    await start({}, { ...nowhere, getUploadSensorPackUrl: refused }),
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

test('news of an upload that was given up neither moves nor deletes the capture', async () => {
  replace(files, { upload: () => new Promise(() => {}) });
  const { pipeline, identifier, session, sessionID, tell, folder } = await start();
  await pipeline.initiateUpload(identifier);
  const first = sessionID();
  pipeline.resetSession(identifier);
  tell({ type: 'UPLOAD_FINISHED', success: true }, first);
  expect(session()?.state).toBe('NOT_UPLOADING');
  await pipeline.initiateUpload(identifier, 'anchor');
  tell({ type: 'UPLOAD_FINISHED', success: true }, first);
  tell({ type: 'UPLOAD_PROGRESS', progress: 0.5 });
  expect(session()).toMatchObject({ state: 'SENSOR_UPLOAD', progress: 0.5 });
  expect(sessionID()).not.toBe(first);
  expect(await files.exists(folder)).toBe(true);
});

test.each([
  ['that fails twice', 2, 3, 'SENSOR_UPLOAD'],
  ['that fails three times', 3, undefined, 'FAILED'],
])('an archive %s is tried again, up to three times', async (_, failures, nAttempts, state) => {
  let calls = 0;
  const { zip: pack } = zip;
  replace(zip, {
    zip: async (...files) => {
      calls += 1;
      if (calls <= failures) throw new Error('torn');
      return pack(...files);
    },
  });
  replace(files, { upload: () => new Promise(() => {}) });
  const logEvent = vi.fn();
  const { pipeline, identifier, session } = await start({ retryZip: true, analytics: { logEvent } });
  await pipeline.initiateUpload(identifier);
  expect(session()?.state).toBe(state);
  const counted = logEvent.mock.calls.find(([name]) => name === 'upload_zip_duration');
  expect(counted?.[1].nAttempts).toBe(nAttempts);
});

test('an archive that takes over a minute is given up', async () => {
  vi.useFakeTimers();
  const zipOf = (_: string, __: string, signal?: AbortSignal) =>
    new Promise<string>((_, reject) => {
      signal?.addEventListener('abort', () => reject(new Error('given up')));
    });
  replace(zip, { zip: zipOf });
  const packed = zipAndRetry('a', 'b').catch((error) => error.message);
  await vi.advanceTimersByTimeAsync(180_000);
  vi.useRealTimers();
  expect(await packed).toBe('Zipping file timeout');
});
