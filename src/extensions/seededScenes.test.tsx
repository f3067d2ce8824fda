import { expect, test } from 'vitest';
import { JsonDeserializer, Scene } from '#/runtime';
import { readScene } from '#/runtime/sync/SceneStore';
import { SCENES } from '../../service/seed/edits';
import { encodeSceneBlob } from '../../service/seed/storedScene';
import { installExtensions } from './installExtensions';

test.each(Object.entries(SCENES))('the runtime reads the seeded scene of %s', (_, entities) => {
  installExtensions();
  const deserializer = new JsonDeserializer();
  const scene = new Scene();
  deserializer.decode(JSON.parse(encodeSceneBlob(entities)));
  readScene(deserializer, scene);
  expect(entities.map((_, i) => scene.getEntityByID(i + 1).name())).toEqual(entities.map(({ name }) => name));
});
