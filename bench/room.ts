// Editors that share a room in this process, on a clock that advances with their frames.

import { mountComposer } from '../src/editor/testing/mountComposer';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { MockSpaceInterface } from '../src/host/mocks/MockSpaceInterface';
import { MockSynchronizer } from '../src/host/mocks/MockSynchronizer';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import { LifecycleInputs, MasterProtocols, RealtimeSynchronizer } from '../src/runtime';
import { FRAME_MS } from './FullSpace';

const ROOM = 'full space';

RealtimeSynchronizer.create = (_protocol, _allocator, _store, scene) =>
  new MockSynchronizer(scene, MasterProtocols.Automatic) as never;
let now = Date.now();
Date.now = () => now;

export function advanceClock(): void {
  now += FRAME_MS;
}

/** Mounts an editor, in edit mode by default. */
export function joinRoom(editorExtensions: string, { editMode = true } = {}) {
  return mountComposer({
    flags: { useQuorvel: true, editorExtensions },
    settings: { canEdit: true, editMode },
    space: new MockSpaceInterface({ roomName: ROOM }),
  });
}

/** Sends every frame of an editor to a native view. The result holds the latest JSON and the time spent on all of it. */
export function mirrorToNativeView({ api, scene }: Awaited<ReturnType<typeof joinRoom>>) {
  const output = { json: '', ms: 0 };
  const view = new NativeView({
    ...MockOXLView,
    updateView: async (_room: string, _materials: string, changes: string) => {
      output.json = changes;
    },
  } as unknown as OxlView);
  api.inputEmitter.on(LifecycleInputs.UI_UPDATE, () => {
    const start = performance.now();
    view.updateView(FRAME_MS, { name: ROOM, scene });
    output.ms += performance.now() - start;
  });
  return output;
}
