import { expect, test } from 'vitest';
import { getRoomName } from '#/data/spaces/getRoomName';
import { AtmosphericsManager } from '#/editor/atmospherics/AtmosphericsManager';
import { installExtensions } from '#/extensions/installExtensions';
import { JsonDeserializer, Scene } from '#/runtime';
import { readScene } from '#/runtime/sync/SceneStore';
import { Store } from '../store/Store';
import { onCleanup, tempFolder } from '../testing/testService';
import { seed } from '.';
import { idOf } from './ids';

test('the runtime reads every seeded scene', () => {
  installExtensions();
  const store = new Store(tempFolder());
  onCleanup(() => store.close());
  seed(store);
  const scenes = new Map<string, Scene>();
  for (const { name, value } of store.all<{ name: string; value: Uint8Array }>(
    'SELECT name, value FROM blobs',
  )) {
    const deserializer = new JsonDeserializer();
    const scene = new Scene();
    deserializer.decode(Buffer.from(value).toString());
    readScene(deserializer, scene);
    scenes.set(name, scene);
  }
  const fountain = scenes.get(getRoomName(idOf('space', 'fountain-remix'), 'Composer'));
  expect(fountain && AtmosphericsManager.GetCurrentKey(fountain)).toBe('eventide');
});
