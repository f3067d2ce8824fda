/*
 * Checks the hand-written scene format against the real runtime: each scene in `SCENES` is fetched
 * over HTTP from a test service with seeding left on, decoded, and compared with its source by
 * entity name.
 */
import { expect, test, vi } from 'vitest';
import { getRoomName } from '#/data/spaces/getRoomName';
import { installExtensions } from '#/extensions/installExtensions';
import { JsonDeserializer, Scene } from '#/runtime';
import { readScene } from '#/runtime/sync/SceneStore';
import { startTestService, visitor } from '../testing/testService';
import { SCENES } from './edits';
import { idOf } from './ids';

// The extensions' panels read the window's size when they load.
vi.mock('#/platform/screen', () => {
  const size = () => ({ width: 390, height: 844, fontScale: 1 });
  return { screen: { window: size, screen: size } };
});

test('the runtime reads every seeded scene as the service sends it', async () => {
  installExtensions();
  const client = visitor((await startTestService({ empty: false })).url);
  for (const [key, entities] of Object.entries(SCENES)) {
    const room = getRoomName(idOf('space', key), 'Composer');
    const deserializer = new JsonDeserializer();
    const scene = new Scene();
    // `json()` removes the outer of the blob's two JSON layers, so `decode` receives the inner
    // string.
    deserializer.decode(await (await client.fetch(`/api/layers/composer/blobs/${room}`)).json());
    readScene(deserializer, scene);
    // Ids start at 1 in array order, so index 0 is looked up as id 1.
    expect(entities.map((_, i) => scene.getEntityByID(i + 1).name())).toEqual(
      entities.map(({ name }) => name),
    );
  }
});
