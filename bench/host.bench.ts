import { strokePieces } from '../src/dev/layer/strokePieces';
import { LayerClientHarness } from '../src/host/harness/LayerClientHarness';
import { MockOXLView } from '../src/host/mocks/MockOXLView';
import { MockPlatformContext } from '../src/host/mocks/MockPlatformContext';
import { MockSpaceInterface } from '../src/host/mocks/MockSpaceInterface';
import { MockSynchronizer } from '../src/host/mocks/MockSynchronizer';
import { MockUAPI } from '../src/host/mocks/MockUAPI';
import { NativeView } from '../src/host/platform/NativeView';
import type { OxlView } from '../src/platform/ar/types';
import {
  Camera,
  type Entity,
  GLTFModelComponent,
  HardwareInputs,
  InstancedGeometryComponent,
  LayerSimulator,
  LifecycleInputs,
  MaterialComponent,
  Matrix4,
  PersistenceType,
  Quaternion,
  Scene,
  SphereGeometryComponent,
  TransformComponent,
  Vector3,
  VisibleComponent,
} from '../src/runtime';
import { type Figure, time } from './Figure';

const MODELS = 300;
const NOTES = 50;
const PEOPLE = 8;
const STROKES = 3;
const PIECES = 300;

/** In milliseconds. Changes go to the others after every ninth frame, so a round is nine frames. */
const FRAME = 1000 / 60;
const ROUND = 9;

const random = () => Math.random() * 10;
const UP = new Vector3(0, 1, 0);

/** A space as full as one gets, in which everybody walks about. */
class FullSpace {
  readonly scene = new Scene();
  readonly simulator = new LayerSimulator(new MockSynchronizer(this.scene));
  private readonly notes: Entity[] = [];
  private readonly people: Entity[] = [];
  private readonly strokes: InstancedGeometryComponent[] = [];
  private readonly position = new Vector3();
  private readonly turn = new Quaternion();
  private frames = 0;
  isPainting = false;

  constructor() {
    for (let i = 0; i < MODELS; i++) {
      this.place().attachSynced(new GLTFModelComponent({ uri: `https://models/${i % 20}.glb` }));
    }
    for (let i = 0; i < NOTES; i++) {
      this.notes.push(this.place().attach(SphereGeometryComponent.create(0.1)));
    }
    for (let i = 0; i < PEOPLE; i++) {
      const person = this.place().attach(new GLTFModelComponent({ uri: 'https://models/person.glb' }));
      person._owner = i;
      this.people.push(person);
    }
    const points = Array.from({ length: 12 }, () => new Vector3(random(), random(), random()));
    for (let i = 0; i < STROKES; i++) {
      const stroke = new InstancedGeometryComponent();
      for (const piece of strokePieces(points, PIECES)) stroke.addInstance(piece);
      this.place().attachSynced(stroke);
      this.strokes.push(stroke);
    }
  }

  /** What the layer does in each frame: people move, and the notes turn to the camera. */
  move(): void {
    this.frames++;
    this.scene._time += FRAME / 1000;
    for (const person of this.people) {
      const transform = person.transform();
      transform.getPosition(this.position).x += 0.01;
      transform.setPosition(this.position);
    }
    this.turn.setFromAxisAngle(UP, this.frames / 100);
    for (const note of this.notes) note.transform().setOrientation(this.turn);
    if (this.isPainting) this.strokes[0]?.getMutableInstance(this.frames % PIECES);
  }

  private place(): Entity {
    return this.scene
      .createEntity({ persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(random(), random(), random()))
      .attachSynced(new MaterialComponent())
      .attachSynced(new VisibleComponent());
  }
}

const averages = (parts: Record<string, number>, frames: number) =>
  Object.entries(parts)
    .map(([name, ms]) => `${name} ${(ms / frames).toFixed(3)}`)
    .join(', ');

async function run(isPainting: boolean) {
  const realNow = Date.now;
  let now = realNow();
  // Frames follow one another faster here than on a screen, so the clock is theirs.
  Date.now = () => now;
  try {
    const space = new FullSpace();
    const { simulator, scene } = space;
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
    // The parts are those of warm code.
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

const FULL = `${MODELS} models, ${NOTES} notes, ${STROKES} strokes, ${PEOPLE} people`;

export const figures: Figure[] = [
  { name: `frame of a full space: ${FULL}`, run: () => run(false) },
  { name: `the same while somebody paints on a stroke of ${PIECES} pieces`, run: () => run(true) },
];
