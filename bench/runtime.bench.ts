import { Quaternion, Vector3 } from 'three';
import { BoxGeometryComponent, PersistenceType, Scene, SceneSync, TransformComponent } from '../src/runtime';
import { JsonDeserializer } from '../src/runtime/scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../src/runtime/scene/serializer/JsonSerializer';
import { type Benchmark, timeInterleaved } from './Benchmark';

const ENTITIES = 5000;
const MOVED = 300;

const BOX = { width: 1, height: 2, depth: 3, widthSegments: 1, heightSegments: 1, depthSegments: 1 };

// Builds a real scene.

function buildScene(count: number): Scene {
  const scene = new Scene();
  for (let i = 0; i < count; i++) {
    scene
      .createEntity({ name: `Box ${i}`, persistence: PersistenceType.Scene })
      .attachSynced(TransformComponent.createFromPosition(i, 0.5, -i))
      .attachSynced(new BoxGeometryComponent({ ...BOX }));
  }
  return scene;
}

function sceneToJson(scene: Scene): string {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive('_', scene);
  return serializer.encode();
}

function jsonToScene(json: string): Scene {
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  return deserializer.deserializeNonPrimitive('_', Scene);
}

// The baseline: the same data in plain objects, with specialized code.

interface PlainEntity {
  id: number;
  name: string;
  position: Vector3;
  quaternion: Quaternion;
  scale: Vector3;
  box: typeof BOX;
}

interface PlainScene {
  entities: Map<number, PlainEntity>;
  changed: Set<PlainEntity>;
}

function buildPlain(count: number): PlainScene {
  const entities = new Map<number, PlainEntity>();
  const changed = new Set<PlainEntity>();
  for (let i = 0; i < count; i++) {
    const entity = {
      id: i + 1,
      name: `Box ${i}`,
      position: new Vector3(i, 0.5, -i),
      quaternion: new Quaternion(),
      scale: new Vector3(1, 1, 1),
      box: { ...BOX },
    };
    entities.set(entity.id, entity);
    changed.add(entity);
  }
  return { entities, changed };
}

const plainPose = ({ position: p, quaternion: q, scale: s }: PlainEntity) => ({
  position: { x: p.x, y: p.y, z: p.z },
  quaternion: { x: q.x, y: q.y, z: q.z, w: q.w },
  scale: { x: s.x, y: s.y, z: s.z },
});
type PlainPose = ReturnType<typeof plainPose>;

const readPose = ({ position: p, quaternion: q, scale: s }: PlainPose) => ({
  position: new Vector3(p.x, p.y, p.z),
  quaternion: new Quaternion(q.x, q.y, q.z, q.w),
  scale: new Vector3(s.x, s.y, s.z),
});

function plainToJson({ entities }: PlainScene): string {
  return JSON.stringify(
    Array.from(entities.values(), (entity) => ({
      id: entity.id,
      components: {
        TransformComponent: plainPose(entity),
        BoxGeometryComponent: { ...entity.box },
      },
      name: entity.name,
      persistence: 2,
      owner: 0,
    })),
  );
}

function jsonToPlain(json: string): PlainScene {
  const entities = new Map<number, PlainEntity>();
  const changed = new Set<PlainEntity>();
  for (const { id, name, components } of JSON.parse(json)) {
    const entity = {
      id,
      name,
      ...readPose(components.TransformComponent),
      box: { ...components.BoxGeometryComponent },
    };
    entities.set(id, entity);
    changed.add(entity);
  }
  return { entities, changed };
}

/** Measures the scene and the baseline, and how each scales to ten times the entities. */
function benchmark(
  name: string,
  subject: (count: number) => () => unknown,
  baseline: (count: number) => () => unknown,
): Benchmark {
  return {
    name: `scene of ${ENTITIES} entities: ${name}`,
    run() {
      const tasks = [subject, baseline];
      const [ms, baselineMs] = timeInterleaved(
        tasks.map((work) => work(ENTITIES)),
        51,
      ) as [number, number];
      const [smallMs, baselineSmallMs] = timeInterleaved(
        tasks.map((work) => tenTimes(work(ENTITIES / 10))),
        51,
      ) as [number, number];
      const growth = (large: number, small: number) => ((large / small) * 10).toFixed(1);
      const note = `${growth(ms, smallMs)} times as long as with ${ENTITIES / 10} (baseline: ${growth(baselineMs, baselineSmallMs)})`;
      return { ms, baselineMs, note };
    },
  };
}

/** Retains the results, so that the garbage collector has as much work as with one large scene. */
function tenTimes(work: () => unknown): () => unknown {
  return () => Array.from({ length: 10 }, work);
}

const target = new Vector3();

export const benchmarks: Benchmark[] = [
  benchmark(
    'build',
    (count) => () => buildScene(count),
    (count) => () => buildPlain(count),
  ),
  benchmark(
    `a frame in which ${MOVED} move`,
    (count) => {
      const scene = buildScene(count);
      const moving = Array.from(scene._entities.values(), (entity) => entity.transform()).slice(0, MOVED);
      scene.clean();
      let frame = 0;
      return () => {
        frame++;
        for (const transform of moving) transform.setPosition(target.set(frame, 0, 0));
        scene.clean();
      };
    },
    (count) => {
      const { entities } = buildPlain(count);
      const moving = [...entities.values()].slice(0, MOVED);
      let frame = 0;
      return () => {
        frame++;
        const changed = new Set<PlainEntity>();
        for (const entity of moving) {
          entity.position.copy(target.set(frame, 0, 0));
          changed.add(entity);
        }
        changed.clear();
      };
    },
  ),
  benchmark(
    'iterate over one component class',
    (count) => {
      const scene = buildScene(count);
      return () => {
        let sum = 0;
        scene.forEachWithComponent(BoxGeometryComponent, (_, component) => {
          sum += component.state().width;
        });
        return sum;
      };
    },
    (count) => {
      const { changed } = buildPlain(count);
      return () => {
        let sum = 0;
        for (const entity of changed) sum += entity.box.width;
        return sum;
      };
    },
  ),
  benchmark(
    'serialize to JSON',
    (count) => {
      const scene = buildScene(count);
      return () => sceneToJson(scene);
    },
    (count) => {
      const scene = buildPlain(count);
      return () => plainToJson(scene);
    },
  ),
  benchmark(
    'deserialize from JSON',
    (count) => {
      const json = sceneToJson(buildScene(count));
      return () => jsonToScene(json);
    },
    (count) => {
      const json = plainToJson(buildPlain(count));
      return () => jsonToPlain(json);
    },
  ),
  benchmark(
    `a batch of ${MOVED} moves, sent and applied`,
    (count) => {
      const [scene, other] = [buildScene(count), buildScene(count)];
      scene.clean();
      const moving = Array.from(scene._entities.values(), (entity) => entity.transform()).slice(0, MOVED);
      const [serializer, deserializer] = [new JsonSerializer(), new JsonDeserializer()];
      const batch = new SceneSync();
      let frame = 0;
      return () => {
        frame++;
        for (const transform of moving) transform.setPosition(target.set(frame, 0, 0));
        batch.addSceneDelta(scene.delta(), scene._stamps);
        scene.clean();
        serializer.serializeNonPrimitive('sync', batch);
        batch.clean();
        deserializer.decode(serializer.encode());
        deserializer.deserializeNonPrimitive('sync', SceneSync).applyToScene(other);
        other.clean();
      };
    },
    (count) => {
      const [scene, other] = [buildPlain(count), buildPlain(count)];
      const moving = [...scene.entities.values()].slice(0, MOVED);
      let frame = 0;
      return () => {
        frame++;
        const changed = new Set<PlainEntity>();
        for (const entity of moving) {
          entity.position.copy(target.set(frame, 0, 0));
          changed.add(entity);
        }
        const json = JSON.stringify(
          Array.from(changed, (entity) => ({ id: entity.id, pose: plainPose(entity) })),
        );
        for (const { id, pose } of JSON.parse(json)) {
          Object.assign(other.entities.get(id) as PlainEntity, readPose(pose));
        }
      };
    },
  ),
];
