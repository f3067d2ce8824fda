import { LayerClientHarness } from '../src/host/harness/LayerClientHarness';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { MockPlatformContext } from '../src/host/mocks/MockPlatformContext';
import { MockSpaceInterface } from '../src/host/mocks/MockSpaceInterface';
import { MockSynchronizer } from '../src/host/mocks/MockSynchronizer';
import { MockUAPI } from '../src/host/mocks/MockUAPI';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import { Camera, HardwareInputs, LayerSimulator, LifecycleInputs, Matrix4, Scene } from '../src/runtime';
import { type Benchmark, time } from './Benchmark';
import { FRAME_MS, FULL_SPACE_LABEL, FullSpace, ROUND, SEGMENTS } from './FullSpace';

const averages = (phases: Record<string, number>, frames: number) =>
  Object.entries(phases)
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
    let json = '';
    const module = {
      ...MockOXLView,
      updateView: async (_room: string, _materials: string, changes: string) => {
        json = changes;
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

    const phases = { move: 0, sync: 0, json: 0 };
    const timed = (phase: keyof typeof phases, work: () => void) => {
      const start = performance.now();
      work();
      phases[phase] += performance.now() - start;
    };
    const inputs = harness.emitter();
    inputs.on(LifecycleInputs.FIXED_UPDATE, () => timed('sync', () => simulator.fixedUpdate()));
    inputs.on(LifecycleInputs.UPDATE, () => timed('move', () => space.move()));
    inputs.on(LifecycleInputs.UPDATE, () => timed('sync', () => simulator.update()));
    inputs.on(LifecycleInputs.POST_UPDATE, () => simulator.postUpdate(false));

    let frames = 0;
    const frame = () => {
      frames++;
      now += FRAME_MS;
      scene._time += FRAME_MS / 1000;
      harness.emit(HardwareInputs.VIEWPORT_UPDATED, new Camera(new Matrix4()));
      harness.step();
      timed('json', () => view.updateView(FRAME_MS, harness.getViewUpdateInfo()));
      scene.clean();
    };
    frame();
    space.isPainting = isPainting;
    const round = () => {
      for (let i = 0; i < ROUND; i++) frame();
    };
    // Warm up before timing the phases.
    for (let i = 0; i < 50; i++) round();
    Object.assign(phases, { move: 0, sync: 0, json: 0 });
    frames = 0;
    const ms = time(round, 101) / ROUND;

    const states = JSON.parse(json);
    const baselineMs = time(() => JSON.stringify(states), 301);
    return { ms, baselineMs, note: `${averages(phases, frames)}; ${(json.length / 1000).toFixed(0)} KB` };
  } finally {
    Date.now = realNow;
  }
}

export const benchmarks: Benchmark[] = [
  { name: `frame of a full space: ${FULL_SPACE_LABEL}`, run: () => run(false) },
  { name: `the same while a user paints a stroke of ${SEGMENTS} segments`, run: () => run(true) },
];
