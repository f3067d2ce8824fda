/*
 * Checks the presets and gradients on their own, then the sky and ground in a single scene, and
 * finally their synchronization and storage between simulated devices. The device tests use fake
 * timers: time passes only in their `run` helpers, which advance it by 50 ms and then run a frame
 * for the devices. They end by clearing the rooms and restoring real timers, so that the next test
 * starts afresh.
 */
import { expect, test, vi } from 'vitest';
import {
  type Entity,
  InMemoryNetworkTransport,
  MaterialComponent,
  removeDuplicates,
  Scene,
  Vector3,
  VisibleComponent,
} from '#/runtime';
import { clearRooms } from '#/runtime/sync/InMemoryNetworkTransport';
import { MemoryStore } from '#/runtime/sync/testing/MemoryStore';
import { Participant, readStoredScene } from '#/runtime/sync/testing/Participant';
import {
  AtmospherePresetAtKey,
  AtmosphericsManager,
  GradientTextureGenerator,
  GroundTagComponent,
  SkyboxTagComponent,
} from './AtmosphericsIndex';

const { GetCurrentKey, SetCurrent, SetVisible, IsGroundVisible } = AtmosphericsManager;

// Expected channels are written from 0 to 255. The 254.5 is the mean of 254 and 255 in the two
// middle rows of the gradient.
test.each([
  ['azure', [212, 234, 254.5]],
  ['blanco', [255, 255, 255]],
  ['default', [0, 0, 0]],
])('the horizon colour of %s', (key, color) => {
  const channels = AtmospherePresetAtKey(key).horizonColor.toArray();
  expect(channels).toEqual(color.map((channel) => expect.closeTo(channel / 255, 6)));
});

test('gradient stops are sorted and clamped', () => {
  const stop = (yPos: number, r: number) => ({ yPos, r, g: 0, b: 0 });
  const buffer = GradientTextureGenerator.createImageBuffer([stop(2, 300), stop(0.5, 55)], 1, 5);
  // Keeps the red bytes. The stops become 0.5 with 55 and 1 with 255, so rows 0 to 2 hold 55, row
  // 3 at 0.75 is halfway with 155, and row 4 is 255.
  expect([...buffer.filter((_, i) => i % 4 === 0)]).toEqual([55, 55, 55, 155, 255]);
});

test("only the default preset shows the space's own sky and hides the ground, whose height survives a change", () => {
  const scene = new Scene();
  // Hiding in an empty scene must not create the entities.
  SetVisible(scene, false, 'default');
  expect(scene.componentCount(SkyboxTagComponent)).toBe(0);
  const show = (key: string) => {
    SetCurrent(scene, 'own.jpg', key);
    SetVisible(scene, true, key);
    return [
      scene.tryGetFirstWithComponent(SkyboxTagComponent)?.get(MaterialComponent).state().map,
      IsGroundVisible(scene),
    ];
  };
  expect(show('default')).toEqual(['own.jpg', false]);
  // This component is kept across the preset change below, so the height check also shows that the
  // ground's transform was not replaced.
  const ground = (scene.tryGetFirstWithComponent(GroundTagComponent) as Entity).transform();
  ground.setPosition(new Vector3(0, 1, 0));
  expect(show('azure')).toEqual([expect.stringMatching(/\/atmosphere\/azure\.jpg$/), true]);
  expect(ground.getPosition(new Vector3()).y).toBe(1);
  // The lookup throws before anything is applied, so the key must still be 'azure' afterwards.
  expect(() => show('unknown')).toThrow('non existing key');
  expect(GetCurrentKey(scene)).toBe('azure');
});

test('editors who open a new space at the same time end with one sky', async () => {
  vi.useFakeTimers();
  const kvs = new MemoryStore();
  // Both devices join before either has a sky, so each creates its own and the duplicates meet in
  // the room.
  const join = () => new Participant(new InMemoryNetworkTransport(), kvs).join('room');
  const devices = [await join(), await join()] as const;
  const run = (durationMs: number) => {
    for (let elapsed = 0; elapsed < durationMs; elapsed += 50) {
      vi.advanceTimersByTime(50);
      // Duplicates are removed on every device before its frame, as part of the simulated loop.
      for (const { scene } of devices) removeDuplicates(scene, SkyboxTagComponent, false);
      for (const device of devices) device.frame();
    }
  };
  for (const { scene } of devices) SetCurrent(scene, 'own.jpg', 'default');
  run(200);
  // Changes the preset after the first 200 ms, to check that the change ends up on the one sky
  // that both devices keep.
  SetCurrent(devices[0].scene, 'own.jpg', 'azure');
  run(2000);
  for (const { scene } of devices)
    expect([scene.componentCount(SkyboxTagComponent), GetCurrentKey(scene)]).toEqual([1, 'azure']);
  clearRooms();
  vi.useRealTimers();
});

test("one editor's sky and ground reach another's device, whose save keeps them", async () => {
  vi.useFakeTimers();
  const kvs = new MemoryStore();
  const join = async () => {
    const device = new Participant(new InMemoryNetworkTransport(), kvs, 30_000);
    await device.join('room');
    // Applies the key already in the scene. For the first device this creates the entities with
    // the default preset.
    SetCurrent(device.scene, 'own.jpg', GetCurrentKey(device.scene));
    return device;
  };
  const untouched = await join();
  const run = (...devices: Participant[]) => {
    for (let elapsed = 0; elapsed < 1000; elapsed += 50) {
      vi.advanceTimersByTime(50);
      for (const device of devices) device.frame();
    }
  };
  // Runs the first device alone for a second before the editor joins, so that its entities are in
  // the room by then.
  run(untouched);
  const editor = await join();
  // The first device created these entities, so the editor takes them before changing them.
  for (const entity of AtmosphericsManager.GetEntities(editor.scene)) editor.take(entity.id());
  SetCurrent(editor.scene, 'own.jpg', 'azure');
  SetVisible(editor.scene, true, 'azure');
  const groundOf = (scene: Scene) => scene.tryGetFirstWithComponent(GroundTagComponent) as Entity;
  groundOf(editor.scene)
    .transform()
    .setPosition(new Vector3(0, 1, 0));
  run(untouched, editor);

  // A phone in AR hides them for itself.
  SetVisible(untouched.scene, false, 'azure');
  run(untouched, editor);
  // The editor's ground stays visible although the other device has just hidden its own.
  expect([GetCurrentKey(untouched.scene), IsGroundVisible(editor.scene)]).toEqual(['azure', true]);
  expect(await untouched.simulator.postUpdate(true)).toBe('saved');
  const stored = await readStoredScene(kvs, 'room');
  // `GetCurrentKey` would create a missing sky and return 'default', so 'azure' proves that the
  // entities were in the save.
  expect([GetCurrentKey(stored), groundOf(stored).transform().getPosition(new Vector3()).y]).toEqual([
    'azure',
    1,
  ]);
  expect(groundOf(untouched.scene).get(VisibleComponent).state().visible).toBe(false);
  clearRooms();
  vi.useRealTimers();
});
