import { expect } from 'vitest';
import { test } from './app';
import { sampleSpace, Viewer } from './Viewer';

const MODEL = 'GLTFPlacer_TagComponent';
const TEXT = 'TextGeometryComponent';
const TUBE = 'InstancedGeometryComponent';
const DOT = 'SphereGeometryComponent';
const POLL = { timeout: 30_000 };

test('a model, text and paint appear for a visitor, and the model and text survive a reload', {
  timeout: 300_000,
}, async ({ phone, service }) => {
  const { page } = phone;
  const visitorPhone = await phone.openAnother();
  const flags = { editorExtensions: 'gltf-placer,paint,text' };
  const visitor = await Viewer.openAsVisitor(visitorPhone.page, service);
  const owner = await Viewer.openAsOwner(page, service, { editMode: true, flags });
  await owner.setCamera({ x: 2.4, y: 3, z: 3.4 }, { x: 0.4, y: 0, z: 2.4 });
  const camera = await owner.cameraPosition();

  await owner.press('paint');
  await owner.swipe([
    [
      { x: 80, y: 200 },
      { x: 300, y: 320 },
    ],
  ]);
  await owner.tap({ x: 200, y: 150 });
  expect((await owner.cameraPosition()).x).toBeCloseTo(camera.x);
  await visitor.expectRendered(TUBE, ['Paint Spline']);
  const dots = async () => (await visitor.entities(DOT)).filter(({ name }) => name === 'Paint Spline');
  await expect.poll(dots, POLL).toHaveLength(1);
  await owner.press('Undo');
  await expect.poll(dots, POLL).toEqual([]);
  await visitor.expectRendered(TUBE, ['Paint Spline']);

  await owner.press('text');
  await page.getByPlaceholder('Type something here!').fill('Hello');
  await owner.tap({ x: 195, y: 420 });
  await visitor.expectRendered(TEXT, ['Hello']);
  // On the floor behind the stroke, not on the stroke.
  expect((await visitor.entities(TEXT)).find(({ name }) => name === 'Hello')?.position.y).toBeCloseTo(0, 0);

  await owner.press('Objects');
  await page.getByText('DRAG TO PLACE').waitFor();
  await owner.press('Game');
  await owner.swipe([[await owner.centerOf('gltf_Coin'), { x: 195, y: 380 }]]);
  await visitor.expectRendered(MODEL, ['Coin']);
  const renders = await visitor.renderCount();
  await expect.poll(() => visitor.renderCount(), POLL).toBeGreaterThan(renders + 10);

  await owner.save();
  await visitorPhone.page.close();
  await owner.reload();
  await owner.expectRendered(MODEL, ['Coin']);
  await owner.expectRendered(TEXT, ['Hello']);
  await owner.expectRendered(TUBE, []);

  // The stored model counts toward the budget, which hides the hint.
  await owner.press('Objects');
  await page.getByTestId('gltf_category_VFX').waitFor();
  expect(await page.getByText('DRAG TO PLACE').count()).toBe(0);
  // A space that was never edited has no stored scene.
  expect([...phone.errors, ...visitorPhone.errors]).toEqual([]);
});

test('a visitor sees the objects placed in a sample space', { timeout: 120_000 }, async ({
  phone,
  service,
}) => {
  const visitor = await Viewer.openAsVisitor(phone.page, service, sampleSpace('harbour-evening'));
  await visitor.expectRendered(MODEL, ['Chest', 'Flamingo', 'Fireflies']);
  await visitor.expectRendered(TEXT, ['Ahoy!']);
  expect(phone.errors).toEqual([]);
});
