import { expect } from 'vitest';
import { test } from './app';
import { setRelayReachable } from './redirectRelay';
import { offset, type Point, sampleSpace, Viewer } from './Viewer';

const flags = { editorExtensions: 'demo' };
const RECONNECTING = 'Reconnecting… Your changes are kept.';

test('two editors keep what both have changed while one of them was cut off', {
  timeout: 300_000,
}, async ({ phone, service }) => {
  const other = await Viewer.openAsOwner((await phone.openAnother()).page, service, { flags });
  const editor = await Viewer.openAsOwner(phone.page, service, { flags });
  const place = async (viewer: Viewer, to: Point) => viewer.swipe([[await viewer.centerOf('demo_box'), to]]);
  const placesOf = async (viewer: Viewer) =>
    (await viewer.boxes())
      .map(({ id, position: { x, y, z } }) => [id, ...[x, y, z].map((value) => value.toFixed(3))].join(' '))
      .sort();
  for (const viewer of [editor, other]) {
    await viewer.press('Edit');
    await viewer.press('demo');
  }
  await place(editor, { x: 195, y: 600 });
  await expect.poll(() => placesOf(other)).toHaveLength(1);
  const [box] = await editor.boxes();
  if (!box) throw new Error('The box was not placed');
  await editor.tap(box.screen);
  const camera = await editor.cameraPosition();
  const notice = phone.page.getByRole('status').filter({ hasText: RECONNECTING });
  expect(await notice.count()).toBe(0);

  await setRelayReachable(phone.page, false);
  await notice.waitFor();
  await editor.swipe([[box.screen, offset(box.screen, 50, -40)]]);
  await place(other, { x: 120, y: 560 });
  await editor.save();
  await other.save();
  expect(await placesOf(editor)).not.toEqual(await placesOf(other));

  await setRelayReachable(phone.page, true);
  await notice.waitFor({ state: 'detached' });
  await expect.poll(() => placesOf(editor)).toHaveLength(2);
  await expect.poll(async () => [await placesOf(editor)]).toEqual([await placesOf(other)]);
  // The mode, the tool, the selection and the camera are as before.
  for (const control of [
    phone.page.getByTestId('demo_box').last(),
    phone.page.getByRole('button', { name: 'Delete', exact: true }),
  ]) {
    expect(await control.isVisible()).toBe(true);
  }
  expect((await editor.cameraPosition()).x).toBeCloseTo(camera.x);

  // The selected box still follows its editor.
  const held = (await editor.boxes()).find(({ id }) => id === box.id);
  if (!held) throw new Error('The box is gone');
  await editor.swipe([[held.screen, offset(held.screen, -40, 30)]]);
  await expect.poll(async () => [await placesOf(other)]).toEqual([await placesOf(editor)]);
  // The browser also logs a refused save (412), which is tried again with what the other editor has stored.
  expect(phone.errors.filter((error) => !/WebSocket|412/.test(error))).toEqual([]);
});

test('a space that opens during an outage of eight seconds is complete afterwards, without a touch', {
  timeout: 300_000,
}, async ({ phone: { page }, service }) => {
  let isOffline = true;
  const requested = new Set<string>();
  await page.route('**/*', (route) => {
    const request = route.request();
    if (['document', 'script', 'stylesheet'].includes(request.resourceType())) return route.continue();
    // After the outage, the first request for each file fails too.
    if (!isOffline && requested.has(request.url())) return route.continue();
    if (!isOffline) requested.add(request.url());
    return route.abort();
  });
  const opened = Viewer.openAsVisitor(page, service, sampleSpace('harbour-evening'));
  await page.getByTestId('problem_network').waitFor();
  await page.waitForTimeout(8000);
  isOffline = false;

  const viewer = await opened;
  await viewer.expectRendered('TextGeometryComponent', ['Ahoy!']);
  await viewer.expectRendered('GLTFPlacer_TagComponent', ['Chest', 'Flamingo', 'Fireflies']);
  await viewer.expectRendered('AtmosphericsSkybox_TagComponent', ['AtmosphericsSkybox']);
  // The detailed mesh, and the icons of the interface.
  expect([...requested].filter((url) => url.endsWith('/lod-0.gltf'))).toHaveLength(1);
  await page
    .getByRole('button', { name: 'Switch to first-person view' })
    .locator('img')
    .waitFor({ state: 'attached' });
  expect(await page.getByRole('alert').count()).toBe(0);
});
