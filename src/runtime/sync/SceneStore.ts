import { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { SerializerVersions } from '../scene/serializer/SerializerVersions';
import type { KeyValueStore } from './KeyValueStore';

const ENTRY = '_';

/** Reads and writes whole scenes as JSON in a key-value store. */
export class SceneStore {
  constructor(
    private readonly kvs: KeyValueStore,
    private readonly serializer = new JsonSerializer(),
    private readonly deserializer = new JsonDeserializer(),
  ) {}

  /** Fills the given scene in place, so existing references to it stay valid. */
  async getScene(key: string, scene: Scene): Promise<void> {
    this.deserializer.decode(await this.kvs.get(key));
    readScene(this.deserializer, scene, this.serializer.version);
  }

  async saveScene(key: string, scene: Scene): Promise<void> {
    await this.kvs.set(key, encodeScene(scene, this.serializer));
  }

  async deleteScene(key: string): Promise<void> {
    await this.kvs.delete(key);
  }
}

/** Serializes a scene for storage, along with any entries already in the serializer. */
export function encodeScene(scene: Scene, serializer = new JsonSerializer()): string {
  serializer.serializeNonPrimitive(ENTRY, scene);
  return serializer.encode();
}

/** Fills a scene from a deserializer that has decoded its stored form. */
export function readScene(
  deserializer: JsonDeserializer,
  scene: Scene,
  currentVersion: number = SerializerVersions.current,
): void {
  deserializer.deserializeNonPrimitive(ENTRY, Scene, scene);
  if (deserializer.version !== currentVersion) {
    console.warn(
      `Serialization version change: reading ${deserializer.version} vs current ${currentVersion}`,
    );
  }
  if (deserializer.errors.length > 0) throw new Error('Detected errors deserializing');
}
