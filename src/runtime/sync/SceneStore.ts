import { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import type { KeyValueStore } from './KeyValueStore';

const ENTRY = '_';

/** Whole scenes as texts of a key-value store. */
export class SceneStore {
  constructor(
    private readonly kvs: KeyValueStore,
    private readonly serializer = new JsonSerializer(),
    private readonly deserializer = new JsonDeserializer(),
  ) {}

  /** Fills the given scene, so that everyone who holds it sees what was stored. */
  async getScene(key: string, scene: Scene): Promise<void> {
    const text = await this.kvs.get(key);
    const { serializer, deserializer } = this;
    deserializer.decode(text);
    deserializer.deserializeNonPrimitive(ENTRY, Scene, scene);
    if (deserializer.version !== serializer.version) {
      console.warn(
        `Serialization version change: reading ${deserializer.version} vs current ${serializer.version}`,
      );
    }
    if (deserializer.errors.length > 0) throw new Error('Detected errors deserializing');
  }

  async saveScene(key: string, scene: Scene): Promise<void> {
    this.serializer.serializeNonPrimitive(ENTRY, scene);
    await this.kvs.set(key, this.serializer.encode());
  }

  async deleteScene(key: string): Promise<void> {
    await this.kvs.delete(key);
  }
}
