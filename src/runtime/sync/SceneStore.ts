import { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { SerializerVersions } from '../scene/serializer/SerializerVersions';
import { PersistenceType } from '../scene/types';
import type { KeyValueStore } from './KeyValueStore';

export const ENTRY = '_';
export const STAMPS_ENTRY = 'stamps';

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

/**
 * Serializes a scene for storage or, with `isLive`, for another device. The result contains any entries already in the
 * serializer.
 */
export function encodeScene(scene: Scene, serializer = new JsonSerializer(), isLive = false): string {
  const entities = [...scene._entities.values()].filter(
    (entity) => (isLive || entity.persistence() === PersistenceType.Scene) && !entity._isFromVisitor,
  );
  const stamps = scene._stamps.toTable(entities, (component) => isLive || component.isPersisted());
  if (stamps) serializer.serializeAny(STAMPS_ENTRY, stamps);
  serializer.serializeNonPrimitive(ENTRY, scene);
  return serializer.encode();
}

/** Fills a scene from a deserializer that has decoded its stored form. */
export function readScene(deserializer: JsonDeserializer, scene: Scene, currentVersion?: number): void {
  deserializer.deserializeNonPrimitive(ENTRY, Scene, scene);
  assertReadable(deserializer, currentVersion);
}

/** Throws if parts of the scene could not be read. */
export function assertReadable(
  { version, errors }: JsonDeserializer,
  currentVersion: number = SerializerVersions.current,
): void {
  if (version !== currentVersion) {
    console.warn(`Serialization version change: reading ${version} vs current ${currentVersion}`);
  }
  if (errors.length > 0) throw new Error('Detected errors deserializing');
}
