import { expect } from 'vitest';
import { test } from './app';
import { type EntityInfo, offset, Viewer } from './Viewer';

const flags = { editorExtensions: 'demo' };

test('the owner places, moves, lifts, rotates, scales and deletes a box while a visitor watches', {
  timeout: 240_000,
}, async ({ phone, service }) => {
  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  const owner = await Viewer.openAsOwner(phone.page, service, { flags });
  const box = async () => (await owner.boxes())[0] as EntityInfo;
  await owner.press('Edit');
  await owner.press('demo');
  await owner.swipe([[await owner.centerOf('demo_box'), { x: 195, y: 690 }]]);
  await expect.poll(() => owner.boxes()).toHaveLength(1);

  const placed = await box();
  const camera = await owner.cameraPosition();
  await owner.tap(placed.screen);
  await owner.swipe([[placed.screen, offset(placed.screen, 40, -30)]]);
  const moved = await box();
  expect(moved.screen.x).toBeGreaterThan(placed.screen.x + 15);
  expect(moved.position.y).toBeCloseTo(placed.position.y);

  const dragWith = async (key: string, dx: number, dy: number) => {
    const { screen } = await box();
    await owner.drag(screen, offset(screen, dx, dy), { key });
    return box();
  };
  expect((await dragWith('Shift', 0, -80)).position.y).toBeGreaterThan(moved.position.y);
  expect((await dragWith('Alt', 80, 0)).quaternion).not.toEqual(moved.quaternion);
  const scaled = await dragWith('Control', 80, 0);
  expect(scaled.scale.x).toBeGreaterThan(1.1);
  expect((await owner.cameraPosition()).x).toBeCloseTo(camera.x);

  const edited = [
    { position: { y: expect.closeTo(scaled.position.y) }, scale: { x: expect.closeTo(scaled.scale.x) } },
  ];
  await expect.poll(() => visitor.boxes()).toMatchObject(edited);
  await owner.save();
  await visitor.page.close();
  await owner.reload();
  await expect.poll(() => owner.boxes()).toMatchObject(edited);

  await owner.press('Edit');
  await owner.tap((await box()).screen);
  await owner.press('Delete');
  await expect.poll(() => owner.boxes()).toEqual([]);
  expect(phone.errors).toEqual([]);
});
