/*
 * Builds the surroundings an extension needs in a test: an in-memory backend behind a real Apollo
 * client, a three.js camera that stands in for the viewport, and functions that emit input events.
 * The backend's space is one mutable object, which tests may read or change directly. Camera calls
 * made by the extension act on `view`, and `frames` passes the result on to later pointer events.
 * The usual order is to arrange the fakes, then `mount`, then `open`.
 */
import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client';
import { from } from 'rxjs';
import { PerspectiveCamera } from 'three';
import { vi } from 'vitest';
import type { ExtensionBase } from '#/editor/contract/ExtensionBase';
import { mouseEvent, touchEvent } from '#/editor/testing/gestures';
import { mocks } from '#/editor/testing/mocks';
import { MockSpaceInterface } from '#/host/mocks/MockSpaceInterface';
import { Camera, MouseCodes, type Quaternion, type SpaceCtxInit, Vector3 } from '#/runtime';

export type XY = readonly [x: number, y: number];

/** Lets pending promises and Apollo's deferred work run. */
export async function flush(): Promise<void> {
  // Each round waits for a timer, so work queued by one round can finish in the next.
  for (let i = 0; i < 5; i++) await new Promise((resolve) => setTimeout(resolve));
}

/** A backend with one space. `gate` runs before each response, and can delay or fail it. */
function createBackend(fields: Record<string, string | null>) {
  const space = { __typename: 'Space', id: 'space-1', crop: null, trailerPath: null, ...fields };
  const backend = {
    space: space as Record<string, string | null>,
    mutations: [] as ApolloLink.Operation['variables'][],
    // Looked up again for every response, so a test can replace it at any time.
    gate: async (_operationName?: string): Promise<void> => {},
  };
  async function respond({ operationName, operationType, variables }: ApolloLink.Operation) {
    // Recorded before the gate, so a mutation that then fails still counts as sent.
    if (operationType === 'mutation') backend.mutations.push(variables);
    await backend.gate(operationName);
    // Runs after the gate, so a rejected mutation leaves the space as it was. A query has no
    // input, and Object.assign skips undefined.
    Object.assign(space, variables.input);
    const getSpaceByID = { __typename: 'SpacePayload', id: space.id, node: space };
    // One answer serves every operation. The clone keeps later changes to the space out of data
    // already handed to the client.
    return { data: structuredClone({ getSpaceByID, updateSpace: space, createCaptureAssetForSpace: true }) };
  }
  const link = new ApolloLink((operation) => from(respond(operation)));
  // Extends the same object instead of copying it, so a gate assigned by a test is the one that
  // `respond` reads.
  return Object.assign(backend, { client: new ApolloClient({ link, cache: new InMemoryCache() }) });
}

interface Options {
  /** The space's fields on the backend. */
  stored?: Record<string, string | null>;
  /** What the host knew of the space when it opened it. */
  description?: SpaceCtxInit;
  flags?: Record<string, unknown>;
}

/** An extension with a fake backend, a camera and input helpers. Call `mount` once the fakes are arranged. */
export async function withFakes<E extends ExtensionBase>(Extension: new () => E, options: Options = {}) {
  const data = await mocks.createMockExtensionData(Extension);
  const api = data.api();
  const emit = data.emitInput();
  const backend = createBackend(options.stored ?? {});
  const republish = vi.fn();
  const space = new MockSpaceInterface(
    { spaceID: 'space-1', makeRepublishableCb: republish, ...options.description },
    undefined,
    true,
  );
  const logEvent = vi.spyOn(api.analytics, 'logEvent');
  const view = new PerspectiveCamera(60, 1, 0.1, 1000);
  Object.assign(api, { space, graphQLClient: backend.client, composerFlags: options.flags ?? {} });
  // Reads and writes go straight to `view`, so tests can place the camera there and see where the
  // extension has moved it.
  Object.assign(api.viewUtils, {
    getPosition: (out: Vector3) => out.copy(view.position),
    getQuaternion: (out: Quaternion) => out.copy(view.quaternion),
    setPosition: (position: Vector3) => view.position.copy(position),
    setQuaternion: (quaternion: Quaternion) => view.quaternion.copy(quaternion),
  });
  data.changeViewMode()('REMOTE');

  // The snapshot that pointer events are built from. Until the first call of `frames` it is a
  // default camera, not the view.
  let camera = new Camera();
  // Emits all the updates first, then refreshes the view's matrices and publishes one new camera.
  // After moving `view` by hand, call this before `project` or any pointer input, or they will use
  // the old pose.
  const frames = (count = 1, deltaTime = 0.1) => {
    for (let i = 0; i < count; i++) emit('LIFECYCLE_UPDATE', { deltaTime });
    view.updateMatrixWorld();
    camera = new Camera(view.matrixWorld.clone(), view.projectionMatrix);
    emit('VIEWPORT_UPDATED', camera);
  };
  const mouse = (input: 'DOWN' | 'MOVE' | 'UP', [x, y]: XY, buttons: number) => {
    // A press is announced twice, as a pointer event and then as a web event. Only the latter
    // carries the buttons.
    if (input === 'DOWN') emit('POINTER_DOWN', mouseEvent(camera, x, y));
    emit(`WEB_MOUSE_${input}`, mouseEvent(camera, x, y, buttons));
  };
  const touch = (input: 'START' | 'MOVE' | 'END', fingers: XY[], maxTouches?: number) => {
    if (input === 'START' && fingers[0]) emit('POINTER_DOWN', mouseEvent(camera, ...fingers[0]));
    emit(`WEB_TOUCH_${input}`, touchEvent(camera, fingers, maxTouches));
  };

  const setFocus = data.setExtensionFocus();
  return {
    extension: data.extension(),
    api,
    space,
    backend,
    view,
    republish,
    emit,
    frames,
    mouse,
    touch,
    events: () => logEvent.mock.calls.map(([name]) => name),
    setFocus,
    /** Focuses the extension, and lets it read the space's record. */
    async open() {
      setFocus(true);
      await flush();
    },
    async mount() {
      data.mountExtension()();
      data.setExtensionMode()('Edit');
      await flush();
    },
    /** Where a world point is on screen. */
    project(x: number, y: number, z: number): XY {
      // In normalized device coordinates, from -1 to 1 across the view, with 0, 0 in the middle.
      // The input helpers take the same pairs.
      const point = new Vector3(x, y, z).project(view);
      return [point.x, point.y];
    },
    // One frame passes between press and move, so the extension can update in between. None passes
    // between move and release.
    drag(start: XY, end: XY, button: number = MouseCodes.PRIMARY) {
      mouse('DOWN', start, button);
      frames();
      mouse('MOVE', end, button);
      mouse('UP', end, MouseCodes.NO_BUTTON);
    },
    swipe(start: XY[], end: XY[]) {
      touch('START', start);
      frames();
      touch('MOVE', end);
      touch('END', [], start.length);
    },
  };
}
