import { Quaternion, Vector3 } from 'three';
import { BoxGeometryComponent, PersistenceType, Scene, SceneSync, TransformComponent } from '../src/runtime';
import { JsonDeserializer } from '../src/runtime/scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../src/runtime/scene/serializer/JsonSerializer';
import { type Figure, timeInTurn } from './Figure';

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

function sceneToText(scene: Scene): string {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive('_', scene);
  return serializer.encode();
}

function textToScene(text: string): Scene {
  const deserializer = new JsonDeserializer();
  deserializer.decode(text);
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

function plainToText({ entities }: PlainScene): string {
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

function textToPlain(text: string): PlainScene {
  const entities = new Map<number, PlainEntity>();
  const changed = new Set<PlainEntity>();
  for (const { id, name, components } of JSON.parse(text)) {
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
function figure(
  name: string,
  ours: (count: number) => () => unknown,
  floor: (count: number) => () => unknown,
): Figure {
  return {
    name: `scene of ${ENTITIES} entities: ${name}`,
    run() {
      const works = [ours, floor];
      const [ms, floorMs] = timeInTurn(
        works.map((work) => work(ENTITIES)),
        51,
      ) as [number, number];
      const [few, floorFew] = timeInTurn(
        works.map((work) => tenTimes(work(ENTITIES / 10))),
        51,
      ) as [number, number];
      const growth = (many: number, ten: number) => ((many / ten) * 10).toFixed(1);
      const note = `${growth(ms, few)} times as long as with ${ENTITIES / 10} (floor: ${growth(floorMs, floorFew)})`;
      return { ms, floorMs, note };
    },
  };
}

/** Retains the results, so that the garbage collector has as much work as with one large scene. */
function tenTimes(work: () => unknown): () => unknown {
  return () => Array.from({ length: 10 }, work);
}

const target = new Vector3();

export const figures: Figure[] = [
  figure(
    'build it',
    (count) => () => buildScene(count),
    (count) => () => buildPlain(count),
  ),
  figure(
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
  figure(
    'walk over one class of components',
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
  figure(
    'to text',
    (count) => {
      const scene = buildScene(count);
      return () => sceneToText(scene);
    },
    (count) => {
      const scene = buildPlain(count);
      return () => plainToText(scene);
    },
  ),
  figure(
    'back from text',
    (count) => {
      const text = sceneToText(buildScene(count));
      return () => textToScene(text);
    },
    (count) => {
      const text = plainToText(buildPlain(count));
      return () => textToPlain(text);
    },
  ),
  figure(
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
        batch.addSceneDelta(scene.delta());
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
        const text = JSON.stringify(
          Array.from(changed, (entity) => ({ id: entity.id, pose: plainPose(entity) })),
        );
        for (const { id, pose } of JSON.parse(text)) {
          Object.assign(other.entities.get(id) as PlainEntity, readPose(pose));
        }
      };
    },
  ),
];
