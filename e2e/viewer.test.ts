import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { COURTYARD, type EntityInfo, offset, type Point3, sampleSpace, Viewer } from './Viewer';

const TIMEOUT = 240_000;
const POLL = { timeout: 40_000 };
const DEMO = { editMode: true, flags: { editorExtensions: 'demo' } };
const CHECKPOINT = /\/blobs\/space_[^_]+_composer$/;
/** An open note would take over the camera. */
const WITHOUT_NOTES = sampleSpace('courtyard-arches');

const distance = (a: Point3, b: Point3) => Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z);
const waitForTestID = (page: Page, testID: string) => page.getByTestId(testID).waitFor(POLL);

/** Waits until there is exactly one box, at rest. */
async function waitForBox(viewer: Viewer): Promise<EntityInfo> {
  await expect.poll(() => viewer.boxes(), POLL).toHaveLength(1);
  await viewer.waitUntilIdle();
  return (await viewer.boxes())[0] as EntityInfo;
}

/** Drags a box from the demo panel onto an empty part of the floor. */
async function placeBox(viewer: Viewer): Promise<EntityInfo> {
  await viewer.setCamera({ x: 2.4, y: 3, z: 3.4 }, { x: 0.4, y: 0, z: 2.4 });
  const button = viewer.page.getByTestId('demo_box');
  if (!(await button.isVisible())) await viewer.page.getByTestId('picker_demo').click();
  await button.hover();
  await viewer.swipe([[await viewer.centerOf('demo_box'), { x: 195, y: 420 }]]);
  return waitForBox(viewer);
}

test(
  'a share link opens the space, and a visitor navigates by touch, mouse and keyboard',
  async ({ phone: { page, errors }, service }) => {
    const requests: string[] = [];
    page.on('request', (request) => requests.push(request.url()));
    const viewer = await Viewer.openAsVisitor(page, service, WITHOUT_NOTES);
    // What the page preloads is not downloaded again.
    expect(requests.filter((url) => /\/lod-2\.\w+$/.test(url))).toHaveLength(2);
    await viewer.expectRendered('AtmosphericsSkybox_TagComponent', ['AtmosphericsSkybox']);
    expect(await page.getByRole('button', { name: 'Edit' }).count()).toBe(0);
    const travelled = async (gesture: () => Promise<unknown>) => {
      const before = await viewer.cameraPosition();
      await gesture();
      await viewer.waitUntilIdle();
      return distance(before, await viewer.cameraPosition());
    };
    const start = { x: 195, y: 420 };
    const pinch = () =>
      viewer.swipe([
        [offset(start, -30, 0), offset(start, -90, 0)],
        [offset(start, 30, 0), offset(start, 90, 0)],
      ]);
    expect(await travelled(() => viewer.swipe([[start, offset(start, 60, 20)]]))).toBeGreaterThan(0.5);
    expect(await travelled(pinch)).toBeGreaterThan(0.5);
    expect(
      await travelled(() => viewer.drag(start, offset(start, 90, 0), { button: 'right' })),
    ).toBeGreaterThan(0.2);
    await travelled(() => viewer.swipe([[offset(start, 0, 300), offset(start, 0, -300)]]));
    await travelled(() => page.mouse.wheel(0, 600));
    expect((await viewer.cameraPosition()).y).toBeGreaterThan(0.2);

    expect(await travelled(() => viewer.press('Switch to first-person view'))).toBeCloseTo(0);
    const walk = async () => {
      await page.keyboard.down('s');
      await viewer.waitFrames(20);
      await page.keyboard.up('s');
    };
    expect(await travelled(walk)).toBeGreaterThan(0.2);
    expect(await travelled(() => viewer.drag(start, offset(start, 90, 0)))).toBeCloseTo(0);
    expect(await travelled(() => page.mouse.wheel(0, -300).then(() => viewer.waitFrames()))).toBeGreaterThan(
      0.2,
    );
    expect(await travelled(pinch)).toBeGreaterThan(0.5);
    await viewer.press('Help');
    await pinch();
    expect(await page.evaluate(() => [visualViewport?.scale, scrollX, scrollY])).toEqual([1, 0, 0]);
    expect(errors).toEqual([]);
  },
  TIMEOUT,
);

test(
  'the owner edits while a visitor who joined first watches, and the edits survive a reload',
  async ({ phone, service }) => {
    const { page: visitorPage } = await phone.openAnother();
    // A small viewport keeps software rendering fast.
    await visitorPage.setViewportSize({ width: 200, height: 300 });
    const visitor = await Viewer.openAsVisitor(visitorPage, service);
    const owner = await Viewer.openAsOwner(phone.page, service, DEMO);
    const placed = await placeBox(owner);
    const camera = await owner.cameraPosition();

    await owner.tap(placed.screen);
    await expect.poll(() => owner.entities('OutlineComponent')).toHaveLength(1);
    const finger = offset(placed.screen, 70, 30);
    await owner.swipe([[placed.screen, finger]], { steps: 16 });
    const moved = await waitForBox(owner);
    // Not exact: the finger is on the box's surface, and `screen` is its centre.
    expect(Math.hypot(moved.screen.x - finger.x, moved.screen.y - finger.y)).toBeLessThan(12);

    let box = moved;
    for (const [key, dx, dy] of [
      ['Shift', 0, -60],
      ['Control', 0, -40],
      ['Alt', -60, 0],
    ] as const) {
      await owner.drag(box.screen, offset(box.screen, dx, dy), { key });
      box = await waitForBox(owner);
    }
    expect(box.position.y).toBeGreaterThan(moved.position.y + 0.1);
    expect(box.scale.x).not.toBeCloseTo(moved.scale.x);
    expect(box.quaternion).not.toEqual(moved.quaternion);
    expect(await owner.cameraPosition()).toEqual(camera);
    await expect
      .poll(async () => distance((await waitForBox(visitor)).position, box.position), POLL)
      .toBeLessThan(0.01);

    await visitorPage.close();
    await owner.save();
    expect(await owner.postedMessages()).toContainEqual({ type: 'make_republishable' });
    await owner.reload();
    const reopened = await waitForBox(owner);
    expect(distance(reopened.position, box.position)).toBeCloseTo(0);
    expect(reopened.scale.x).toBeCloseTo(box.scale.x);
    expect(phone.errors).toEqual([]);
  },
  TIMEOUT,
);

test(
  'edits survive a failed save, a switch to another space and a hidden tab',
  async ({ phone: { page }, service }) => {
    const owner = await Viewer.openAsOwner(page, service, DEMO);
    // Before the edit, so that a periodic save fails too.
    await page.route(CHECKPOINT, (route) => route.abort());
    await placeBox(owner);
    expect(await owner.requestSave()).toBe('failed');
    await owner.sendEvent('APP_EVENT_LOAD_MAP', { spaceID: sampleSpace('garden-path') });
    await waitForTestID(page, 'problem_unsaved');
    await page.getByTestId('dismiss_button').click();
    await waitForBox(owner);

    const saved = page.waitForResponse(
      (response) => CHECKPOINT.test(response.url()) && response.request().method() === 'PUT',
    );
    await page.unroute(CHECKPOINT);
    await page.evaluate(() => {
      for (const value of [true, false]) {
        Object.defineProperty(document, 'hidden', { value, configurable: true });
        document.dispatchEvent(new Event('visibilitychange'));
      }
    });
    await saved;

    const session = await page.evaluateHandle(() => new WeakRef(window.__viewer.state.session ?? {}));
    await owner.loadSpace(sampleSpace('garden-path'));
    expect(await owner.boxes()).toEqual([]);
    const isReleased = async () => {
      await page.requestGC();
      return session.evaluate((reference) => reference.deref() === undefined);
    };
    await expect.poll(isReleased, POLL).toBe(true);
    expect(await page.getByRole('button', { name: 'Edit' }).count()).toBe(0);
    await owner.loadSpace(COURTYARD);
    await waitForBox(owner);
    expect(await owner.requestSave()).toBe('skipped');
  },
  TIMEOUT,
);

test(
  'each load failure shows its own message, with a retry where it can help',
  async ({ phone: { page }, service }) => {
    await page.setViewportSize({ width: 320, height: 480 });
    await page.goto('/s/mistyped');
    await waitForTestID(page, 'problem_badLink');
    await page.getByTestId('start_button').click();
    await waitForTestID(page, 'get_started_button');
    await page.goto(`/space/${sampleSpace('none')}`);
    await waitForTestID(page, 'problem_notFound');

    const viewer = new Viewer(page);
    const retry = () => page.getByTestId('retry_button').click();
    await page.route('**/*.gltf', (route) => route.fulfill({ status: 404 }));
    await page.route(CHECKPOINT, (route) => route.fulfill({ status: 400 }));
    await page.goto(`${service.url}/space/${WITHOUT_NOTES}`);
    await waitForTestID(page, 'problem_noMesh');
    await page.unroute('**/*.gltf');
    await retry();
    await waitForTestID(page, 'problem_noLayer');
    await page.unroute(CHECKPOINT);
    // It tries again by itself.
    await viewer.ready();

    const eye = { x: 2, y: 2, z: 3 };
    await viewer.setCamera(eye, { x: 0, y: 0, z: 0 });
    await page.evaluate(() => window.__viewer.state.session?.view.stage.renderer.forceContextLoss());
    await waitForTestID(page, 'problem_contextLost');
    await retry();
    await waitForTestID(page, 'viewer_loading');
    await viewer.ready();
    expect(await viewer.cameraPosition()).toEqual(eye);

    await page.addInitScript('HTMLCanvasElement.prototype.getContext = () => null');
    await page.reload();
    await waitForTestID(page, 'problem_noWebGL');
  },
  TIMEOUT,
);
