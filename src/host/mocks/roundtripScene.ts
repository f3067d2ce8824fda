import { DEFAULT_KEY, JsonDeserializer, JsonSerializer, Scene } from '#/runtime';

/** The scene as it comes back from its stored text. */
export function roundtripScene(scene: Scene): Scene {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive(DEFAULT_KEY, scene);
  const deserializer = new JsonDeserializer();
  deserializer.decode(serializer.encode());
  return deserializer.deserializeNonPrimitive(DEFAULT_KEY, Scene);
}
