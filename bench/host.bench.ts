import { LayerClientHarness } from '../src/host/harness/LayerClientHarness';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { MockPlatformContext } from '../src/host/mocks/MockPlatformContext';
import { MockSpaceInterface } from '../src/host/mocks/MockSpaceInterface';
import { MockSynchronizer } from '../src/host/mocks/MockSynchronizer';
import { MockUAPI } from '../src/host/mocks/MockUAPI';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import { Camera, HardwareInputs, LayerSimulator, LifecycleInputs, Matrix4, Scene } from '../src/runtime';
import { type Figure, time } from './Figure';
import { FRAME, FULL, FullSpace, PIECES, ROUND } from './FullSpace';

const averages = (parts: Record<string, number>, frames: number) =>
  Object.entries(parts)
    .map(([name, ms]) => `${name} ${(ms / frames).toFixed(3)}`)
    .join(', ');

async function run(isPainting: boolean) {
  const realNow = Date.now;
  let now = realNow();
  // Frames run faster than on a display, so they drive the clock.
  Date.now = () => now;
  try {
    const space = new FullSpace(new Scene());
    const { scene } = space;
    const simulator = new LayerSimulator(new MockSynchronizer(scene));
    let text = '';
    const module = {
      ...MockOXLView,
      updateView: async (_room: string, _materials: string, changes: string) => {
        text = changes;
      },
    } as unknown as OxlView;
    const view = new NativeView(module);
    const { halcyraClient, graphQLClient } = new MockUAPI();
    const harness = new LayerClientHarness(
      new MockPlatformContext(),
      halcyraClient,
      graphQLClient,
      null,
      view,
    );
    await harness.setup({
      layerClient: {
        name: 'full space',
        controller: {
          mount(_api, info) {
            info.scene = scene;
          },
          unmount() {},
          createUi: () => null,
          simulator: () => simulator,
        },
      },
      spaceCtx: new MockSpaceInterface(),
      flagsManager: { getValues: () => ({}) },
    });
    harness.setActive(true);

    const parts = { move: 0, sync: 0, text: 0 };
    const timed = (part: keyof typeof parts, work: () => void) => {
      const start = performance.now();
      work();
      parts[part] += performance.now() - start;
    };
    const inputs = harness.emitter();
    inputs.on(LifecycleInputs.FIXED_UPDATE, () => timed('sync', () => simulator.fixedUpdate()));
    inputs.on(LifecycleInputs.UPDATE, () => timed('move', () => space.move()));
    inputs.on(LifecycleInputs.UPDATE, () => timed('sync', () => simulator.update()));
    inputs.on(LifecycleInputs.POST_UPDATE, () => simulator.postUpdate(false));

    let frames = 0;
    const frame = () => {
      frames++;
      now += FRAME;
      scene._time += FRAME / 1000;
      harness.emit(HardwareInputs.VIEWPORT_UPDATED, new Camera(new Matrix4()));
      harness.step();
      timed('text', () => view.updateView(FRAME, harness.getViewUpdateInfo()));
      scene.clean();
    };
    frame();
    space.isPainting = isPainting;
    const round = () => {
      for (let i = 0; i < ROUND; i++) frame();
    };
    // Warm up before timing the phases.
    for (let i = 0; i < 50; i++) round();
    Object.assign(parts, { move: 0, sync: 0, text: 0 });
    frames = 0;
    const ms = time(round, 101) / ROUND;

    const states = JSON.parse(text);
    const floorMs = time(() => JSON.stringify(states), 301);
    return { ms, floorMs, note: `${averages(parts, frames)}; ${(text.length / 1000).toFixed(0)} KB` };
  } finally {
    Date.now = realNow;
  }
}

export const figures: Figure[] = [
  { name: `frame of a full space: ${FULL}`, run: () => run(false) },
  { name: `the same while somebody paints on a stroke of ${PIECES} pieces`, run: () => run(true) },
];
