import { expect, test } from 'vitest';
import { type Entity, MaterialComponent, Scene, Vector3 } from '#/runtime';
import {
  AtmospherePresetAtKey,
  AtmosphericsManager,
  GradientTextureGenerator,
  GroundTagComponent,
  SkyboxTagComponent,
} from './AtmosphericsIndex';

const { GetCurrentKey, SetCurrent, SetVisible, IsGroundVisible } = AtmosphericsManager;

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
  expect([...buffer.filter((_, i) => i % 4 === 0)]).toEqual([55, 55, 55, 155, 255]);
});

test("only the default preset shows the space's own sky and hides the ground, whose height survives a change", () => {
  const scene = new Scene();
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
  const ground = (scene.tryGetFirstWithComponent(GroundTagComponent) as Entity).transform();
  ground.setPosition(new Vector3(0, 1, 0));
  expect(show('azure')).toEqual([expect.stringMatching(/\/atmosphere\/azure\.jpg$/), true]);
  expect(ground.getPosition(new Vector3()).y).toBe(1);
  expect(() => show('unknown')).toThrow('non existing key');
  expect(GetCurrentKey(scene)).toBe('azure');
});
