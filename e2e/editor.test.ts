import { expect } from 'vitest';
import { test } from './app';
import { type EntityInfo, type Point, Viewer } from './Viewer';

const flags = { editorExtensions: 'demo' };

const boxes = (viewer: Viewer) =>
  viewer.entities('BoxGeometryComponent').then((all) => all.filter((box) => box.isRendered));
const shifted = ({ x, y }: Point, dx: number, dy: number) => ({ x: x + dx, y: y + dy });

test('the owner places, moves, lifts, rotates, scales and deletes a box while a visitor watches', {
  timeout: 240_000,
}, async ({ phone, service }) => {
  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  const owner = await Viewer.openAsOwner(phone.page, service, { flags });
  const box = async () => (await boxes(owner))[0] as EntityInfo;
  await owner.press('Edit');
  await owner.press('demo');
  await owner.swipe([[await owner.centerOf('demo_box'), { x: 195, y: 600 }]]);
  await expect.poll(() => boxes(owner)).toHaveLength(1);

  const placed = await box();
  const camera = await owner.cameraPosition();
  await owner.tap(placed.screen);
  await owner.swipe([[placed.screen, shifted(placed.screen, 40, -30)]]);
  const moved = await box();
  expect(moved.screen.x).toBeGreaterThan(placed.screen.x + 15);
  expect(moved.position.y).toBeCloseTo(placed.position.y);

  const dragWith = async (key: string, dx: number, dy: number) => {
    const { screen } = await box();
    await owner.drag(screen, shifted(screen, dx, dy), { key });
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
  await expect.poll(() => boxes(visitor)).toMatchObject(edited);
  await owner.save();
  await visitor.page.close();
  await owner.reload();
  await expect.poll(() => boxes(owner)).toMatchObject(edited);

  await owner.press('Edit');
  await owner.tap((await box()).screen);
  await owner.press('Delete');
  await expect.poll(() => boxes(owner)).toEqual([]);
  expect(phone.errors).toEqual([]);
});
