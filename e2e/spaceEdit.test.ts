import { expect } from 'vitest';
import { test } from './app';
import { sampleSpace, Viewer } from './Viewer';

const timeout = 300_000;

/** The size of the crop box, or null for a space without a crop. */
const cropSize = ({ frame }: Viewer) =>
  frame.evaluate(() => {
    const space = window.__viewer.state.session?.spaceCtx;
    const out = window.__viewer.state.session?.harness
      .getViewUpdateInfo()
      .scene?.getMainCamera()
      .transform()
      .state()
      .transform.clone();
    return out && space?.hasCropTransform?.() ? space.getCropTransform?.(out).scale.toArray() : null;
  });

const highlightedFaces = async (viewer: Viewer) =>
  (await viewer.entities('PlaneGeometryComponent')).filter(
    ({ name, isRendered }) => isRendered && name === 'Crop Visual Entity',
  );

const groundOf = async (viewer: Viewer) => (await viewer.entities('AtmosphericsGround_TagComponent'))[0];

test('the owner crops the space, and the share link shows the crop', { timeout }, async ({
  phone,
  service,
}) => {
  const owner = await Viewer.openAsOwner(phone.page, service, { editMode: true });
  await owner.page.getByTestId('picker_mesh-crop').click();
  await owner.waitUntilIdle();
  const [width = 0, height = 0, depth = 0] = (await cropSize(owner)) ?? [];

  const tapUntil = (point: { x: number; y: number }, faceCount: number) =>
    expect
      .poll(
        async () => {
          // A tap that a slow frame stretches into a long press does nothing.
          if ((await highlightedFaces(owner)).length !== faceCount) await owner.tap(point);
          await owner.waitUntilIdle();
          return highlightedFaces(owner);
        },
        { timeout },
      )
      .toHaveLength(faceCount);
  await tapUntil({ x: 195, y: 420 }, 6);
  const top = (await highlightedFaces(owner)).find(({ position }) => position.y > 0.4)?.screen ?? {
    x: 0,
    y: 0,
  };
  await tapUntil(top, 1);

  const lowerTop = async (distance: number) => {
    const [{ screen } = { screen: top }] = await highlightedFaces(owner);
    await owner.swipe([[screen, { x: screen.x, y: screen.y + distance }]]);
    await owner.waitUntilIdle();
    return cropSize(owner);
  };
  expect((await lowerTop(30))?.[1]).toBeLessThan(height - 0.3);
  await owner.press('Undo');
  await owner.waitUntilIdle();
  expect(await cropSize(owner)).toEqual([width, height, depth]);
  const [, croppedHeight = 0] = (await lowerTop(50)) ?? [];
  expect(croppedHeight).toBeLessThan(height - 0.3);
  expect(await owner.save()).toBe('saved');
  await owner.page.close();

  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  expect(await cropSize(visitor)).toEqual([width, croppedHeight, depth].map((size) => expect.closeTo(size)));
  expect(phone.errors).toEqual([]);
});

test('an atmosphere and a trailer persist, even if a visitor joined first', {
  timeout,
}, async ({ phone, service }) => {
  await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  const owner = await Viewer.openAsOwner(phone.page, service, { editMode: true });
  const { page } = owner;
  await page.getByTestId('picker_filter').click();
  await owner.setCamera({ x: 2.4, y: 3, z: 3.4 }, { x: 0, y: 0, z: 0 });
  await owner.press('Aurora');
  await expect.poll(() => groundOf(owner)).toMatchObject({ isRendered: true });
  await owner.drag({ x: 195, y: 560 }, { x: 195, y: 480 });
  const groundHeight = (await groundOf(owner))?.position.y ?? -2;
  expect(groundHeight).toBeGreaterThan(-1.9);

  // The picker scrolls to this entry first, and a scroll cancels a press.
  await page.getByTestId('picker_trailers').hover();
  await owner.waitFrames();
  await page.getByTestId('picker_trailers').click();
  await owner.press('CLEAR');
  await owner.press('Yes');
  await page.getByText('Clear all frames?').waitFor({ state: 'hidden' });
  for (const z of [3, -3]) {
    for (const x of [-2, 2]) {
      await owner.setCamera({ x, y: 2, z }, { x: 0, y: 1, z: 0 });
      await owner.press('+FRAME');
    }
    await owner.press('+CLIP');
  }
  const previewBothClips = async () => {
    await owner.press('Play');
    for (const z of [3, -3]) {
      await expect
        .poll(() => owner.cameraPosition(), { timeout })
        .toMatchObject({ y: expect.closeTo(2), z: expect.closeTo(z) });
    }
  };
  await previewBothClips();
  await owner.press('SAVE');
  await owner.press('Pause');
  expect(await owner.cameraPosition()).toMatchObject({ x: expect.closeTo(2), z: expect.closeTo(-3) });
  expect(await owner.save()).toBe('saved');

  await owner.reload();
  await expect.poll(() => groundOf(owner)).toMatchObject({ isRendered: true, position: { y: groundHeight } });
  await page.getByTestId('picker_filter').click();
  expect(await page.getByRole('button', { name: 'Aurora' }).getAttribute('aria-pressed')).toBe('true');
  // The picker scrolls to this entry first, and a scroll cancels a press.
  await page.getByTestId('picker_trailers').hover();
  await owner.waitFrames();
  await page.getByTestId('picker_trailers').click();
  await previewBothClips();
  expect(phone.errors).toEqual([]);
});

test('a visitor finds the sample fountain cropped, on its stored ground', { timeout }, async ({
  phone,
  service,
}) => {
  const visitor = await Viewer.openAsVisitor(phone.page, service, sampleSpace('fountain-remix'));
  expect((await cropSize(visitor))?.[0]).toBeCloseTo(4.6);
  await expect.poll(() => groundOf(visitor)).toMatchObject({ isRendered: true, position: { y: -0.05 } });
  expect(phone.errors).toEqual([]);
});
