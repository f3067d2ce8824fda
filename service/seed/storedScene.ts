import { randomUUID } from 'node:crypto';
import { STATIC_URL_MARKER } from '../rest/staticUrls';
import type { Store } from '../store/Store';

// The service does not load the scene runtime, so this file writes the stored format by hand. `seededScenes.test.tsx`
// reads every seeded scene back with the runtime.

const FORMAT_VERSION = 3;
const PERSISTENCE_SCENE = 2;
const LAYER = 'composer';

export type Triple = readonly [x: number, y: number, z: number];

/** Serialized components, by class name. */
export type Components = Record<string, object>;

export interface SeedEntity {
  name: string;
  components: Components;
}

interface Pose {
  position?: Triple;
  quaternion?: readonly [x: number, y: number, z: number, w: number];
  scale?: Triple;
}

export const point = ([x, y, z]: Triple) => ({ x, y, z });

/** The URL of a file under `service/static`, in the form that stored scenes use. */
export const staticUrl = (path: string): string => STATIC_URL_MARKER + path;

/** A component that uses the runtime's default serializer. */
export const component = (className: string, state: object): Components => ({ [className]: { _: state } });

export const tag = (name: string): Components => ({ [`${name}_TagComponent`]: {} });

export function transform({
  position = [0, 0, 0],
  quaternion = [0, 0, 0, 1],
  scale = [1, 1, 1],
}: Pose): Components {
  const [x, y, z, w] = quaternion;
  return {
    TransformComponent: {
      scale: point(scale),
      position: point(position),
      quaternion: { x, y, z, w },
      parent: null,
    },
  };
}

export function entity(name: string, ...components: Components[]): SeedEntity {
  return { name, components: Object.assign({}, ...components) };
}

/** The blob that the editor's checkpoint would write. Entity ids count from 1, in array order. */
export function encodeSceneBlob(entities: readonly SeedEntity[]): string {
  const scene = {
    entities: entities.flatMap((item, i) => [i + 1, { ...item, persistence: PERSISTENCE_SCENE, owner: 0 }]),
    _: entities.length,
    _time: 0,
  };
  // A blob is the JSON of the client's value, which for a scene is itself a JSON string.
  return JSON.stringify(JSON.stringify({ version: FORMAT_VERSION, data: { _: scene } }));
}

export function storeScene(store: Store, spaceID: string, entities: readonly SeedEntity[]): void {
  store.run('INSERT INTO blobs (layer, name, version, value) VALUES (:layer, :name, :version, :value)', {
    layer: LAYER,
    name: `space_${spaceID}_${LAYER}`,
    version: randomUUID(),
    value: Buffer.from(encodeSceneBlob(entities)),
  });
}
