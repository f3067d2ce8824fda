import { DEFAULT_KEY, JsonDeserializer, JsonSerializer, Scene } from '#/runtime';

/** Serializes a scene and reads it back. */
export function roundtripScene(scene: Scene): Scene {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive(DEFAULT_KEY, scene);
  const deserializer = new JsonDeserializer();
  deserializer.decode(serializer.encode());
  return deserializer.deserializeNonPrimitive(DEFAULT_KEY, Scene);
}
