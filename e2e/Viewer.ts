import type { CDPSession, Frame, Page } from 'playwright-core';
import { expect } from 'vitest';
import { idOf } from '../service/seed/ids';
import type { RunningService } from '../service/startService';
import { USER_AGENT_UNIQUE_STRING } from '../src/app/webview/userAgent';
import { encodeUuidToShortId } from '../src/data/spaces/shortIds';
import { FRAME_NAME } from '../src/platform/webPage/frameName';
import type { Viewer as ViewerApp } from '../src/viewer/Viewer';

declare global {
  interface Window {
    __viewer: ViewerApp;
    __posted: Array<{ type: string; payload?: string }>;
  }
}

/** In CSS pixels. */
export interface Point {
  x: number;
  y: number;
}

export const offset = ({ x, y }: Point, dx: number, dy: number): Point => ({ x: x + dx, y: y + dy });

export type Point3 = Point & { z: number };

export interface EntityInfo {
  id: number;
  name: string;
  isRendered: boolean;
  /** Local to its parent. */
  position: Point3;
  scale: Point3;
  quaternion: [number, number, number, number];
  /** The screen position of its origin. */
  screen: Point;
}

export interface OpenOptions {
  spaceID?: string;
  /** A sample account; the space's creator can edit. */
  username?: string;
  editMode?: boolean;
  flags?: Record<string, unknown>;
}

/** The id of a seeded space, by the name of its trailer. */
export const sampleSpace = (trailer: string): string => idOf('space', trailer);

export const COURTYARD = sampleSpace('courtyard-morning');

/** Allows for software rendering on a busy machine. */
const TIMEOUT = 60_000;

/** Drives the space viewer page, and simulates the host app. */
export class Viewer {
  private touchSession: CDPSession | undefined;

  constructor(
    readonly page: Page,
    readonly frame: Frame = page.mainFrame(),
  ) {}

  /** Waits for the viewer inside the app's remote play screen. */
  static async insideApp(page: Page): Promise<Viewer> {
    const frame = await (await page.getByTestId('web_space_view').elementHandle())?.contentFrame();
    return new Viewer(page, frame ?? undefined).ready();
  }

  /** Opens a space as the app does for its owner: with a token, and with mouse input treated as touch. */
  static async openAsOwner(page: Page, service: RunningService, options: OpenOptions = {}): Promise<Viewer> {
    const { spaceID = COURTYARD, username = 'courtyard_notes', editMode = false, flags = {} } = options;
    const body = JSON.stringify({ email: `${username}@plenoro.example` });
    const { accessToken } = await (
      await fetch(`${service.url}/identity/google`, { method: 'POST', body })
    ).json();
    const values = {
      Authorization: accessToken,
      FeatureFlags: flags,
      LayerSettings: { editMode, bottomSafeAreaInset: 0, ignoreCropSavePolling: true },
    };
    await page.addInitScript(`
      window.name = ${JSON.stringify(FRAME_NAME + USER_AGENT_UNIQUE_STRING)};
      window.__WEBVIEW_INJECTED__ = ${JSON.stringify(values)};
      window.__posted = [];
      window.ReactNativeWebView = { postMessage: (text) => window.__posted.push(JSON.parse(text)) };
    `);
    await page.goto(`${service.url}/space/${spaceID}/Composer`);
    return new Viewer(page).ready();
  }

  /** Opens the share link, signed out. `query` starts with "?". */
  static async openAsVisitor(
    page: Page,
    service: RunningService,
    spaceID = COURTYARD,
    query = '',
  ): Promise<Viewer> {
    await page.goto(`${service.url}/s/${encodeUuidToShortId(spaceID)}${query}`);
    return new Viewer(page).ready();
  }

  /** Waits until the layer is mounted and the collision geometry has loaded. */
  async ready(): Promise<this> {
    await this.frame.getByTestId('viewer_ready').waitFor({ timeout: TIMEOUT });
    await this.frame.evaluate(
      async () => void (await window.__viewer.state.session?.spaceCtx.getCollisionGeometry()),
    );
    await this.waitFrames();
    return this;
  }

  async reload(): Promise<void> {
    await this.page.reload();
    await this.ready();
  }

  /** Presses a button by its accessible name, e.g. "Edit". */
  async press(name: string): Promise<void> {
    await this.frame.getByRole('button', { name, exact: true }).click();
    await this.waitFrames();
  }

  /** Presses an extension's entry in the picker. */
  async pick(extension: string): Promise<void> {
    const entry = this.frame.getByTestId(`picker_${extension}`);
    // The picker may have to scroll to the entry, and a scroll cancels a press.
    await entry.hover();
    await this.waitFrames();
    await entry.click();
    await this.waitFrames();
  }

  async sendEvent(event: string, data?: unknown): Promise<void> {
    await this.frame.evaluate(
      (detail) => void window.dispatchEvent(new CustomEvent('PlenoroToNimbrelEvent', { detail })),
      { event, data },
    );
  }

  /** Switches the page to another space, as the app's next button does. */
  async loadSpace(spaceID: string): Promise<void> {
    await this.sendEvent('APP_EVENT_LOAD_MAP', { spaceID });
    await this.frame.waitForFunction(
      (id) => window.__viewer.state.session?.spaceCtx.spaceID === id,
      spaceID,
      {
        timeout: TIMEOUT,
      },
    );
    await this.ready();
  }

  /** The messages that the page has posted to the app. */
  postedMessages(): Promise<Window['__posted']> {
    return this.frame.evaluate(() => window.__posted);
  }

  /** Saves as the app does before it closes the page. Resolves to "saved", "failed" or "skipped". */
  async requestSave(): Promise<string> {
    const before = (await this.postedMessages()).length;
    await this.sendEvent('APP_EVENT_ENABLE_UI', false);
    await this.sendEvent('APP_EVENT_SAVE_CHECKPOINT');
    const response = await this.frame.waitForFunction(
      (from) =>
        window.__posted.slice(from).find(({ payload }) => payload?.includes('SAVE_CHECKPOINT_RESPONSE')),
      before,
      { timeout: TIMEOUT },
    );
    return JSON.parse((await response.jsonValue())?.payload ?? '{}').data;
  }

  /** Makes sure that every edit is stored. A periodic save may have left nothing to write. */
  async save(): Promise<void> {
    expect(await this.requestSave()).toMatch(/^(saved|skipped)$/);
  }

  /** Waits for animation frames. */
  async waitFrames(count = 2): Promise<void> {
    await this.frame.evaluate(async (remaining) => {
      while (remaining-- > 0) await new Promise(requestAnimationFrame);
    }, count);
  }

  /** The entities that have a transform and a component of this class. */
  entities(className: string): Promise<EntityInfo[]> {
    return this.frame.evaluate((name) => {
      const { harness, view } = window.__viewer.state.session ?? {};
      const found: EntityInfo[] = [];
      const objects = view?.stage.scene.children.flatMap((root) => root.children) ?? [];
      for (const object of objects) {
        const entity = harness?.getViewUpdateInfo().scene?.tryGetEntityByID(object.userData.entityID);
        if (!view || !entity?.tryGetComponentByName(name)) continue;
        const { position, scale, quaternion } = entity.transform().state().transform;
        const { x, y } = position
          .clone()
          .setFromMatrixPosition(object.matrixWorld)
          .project(view.stage.camera);
        found.push({
          id: entity.id(),
          name: entity.name(),
          isRendered: object.visible && object.children.length > 0,
          position: { ...position },
          scale: { ...scale },
          quaternion: [quaternion.x, quaternion.y, quaternion.z, quaternion.w],
          screen: { x: ((x + 1) / 2) * innerWidth, y: ((1 - y) / 2) * innerHeight },
        });
      }
      return found;
    }, className);
  }

  /** Returns the boxes that are rendered. */
  async boxes(): Promise<EntityInfo[]> {
    return (await this.entities('BoxGeometryComponent')).filter(({ isRendered }) => isRendered);
  }

  /** Waits until exactly these entities of a component class are rendered. */
  async expectRendered(className: string, names: string[]): Promise<void> {
    const rendered = async () =>
      (await this.entities(className)).filter(({ isRendered }) => isRendered).map(({ name }) => name);
    await expect.poll(rendered, { timeout: TIMEOUT }).toEqual(names);
  }

  cameraPosition(): Promise<Point3> {
    return this.frame.evaluate(() => ({
      x: 0,
      y: 0,
      z: 0,
      ...window.__viewer.state.session?.pose()?.position,
    }));
  }

  /** Moves the camera without animation. */
  async setCamera(eye: Point3, target: Point3): Promise<void> {
    await this.frame.evaluate(
      ([from, to]) => {
        const controls = window.__viewer.state.session?.view._controls;
        controls?.lookAt(controls.pose().position.copy(from), controls.pose().position.copy(to));
      },
      [eye, target] as const,
    );
    await this.waitFrames();
  }

  /** The number of frames rendered so far. */
  renderCount(): Promise<number> {
    return this.frame.evaluate(
      () => window.__viewer.state.session?.view.stage.renderer.info.render.frame ?? 0,
    );
  }

  /** Waits until the camera and the scene have stopped changing. */
  async waitUntilIdle(): Promise<void> {
    for (let before = -1; before !== (await this.renderCount()); await this.waitFrames(20)) {
      before = await this.renderCount();
    }
  }

  async tap(point: Point): Promise<void> {
    await this.page.touchscreen.tap(point.x, point.y);
    await this.waitFrames();
  }

  /** Drags one finger per [from, to] pair, one step per frame. `whileDown` runs before the fingers lift. */
  async swipe(paths: Array<[Point, Point]>, { steps = 8, whileDown = async () => {} } = {}): Promise<void> {
    this.touchSession ??= await this.page.context().newCDPSession(this.page);
    for (let step = 0; step <= steps; step++) {
      await this.touchSession.send('Input.dispatchTouchEvent', {
        type: step === 0 ? 'touchStart' : 'touchMove',
        touchPoints: paths.map(([from, to], id) => ({ id, ...lerp(from, to, step / steps) })),
      });
      await this.waitFrames(1);
    }
    await whileDown();
    await this.touchSession.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await this.waitFrames();
  }

  /** Drags the mouse, one step per frame, optionally with a modifier key down. */
  async drag(
    from: Point,
    to: Point,
    {
      button = 'left',
      key,
      steps = 8,
    }: { button?: 'left' | 'middle' | 'right'; key?: string; steps?: number } = {},
  ): Promise<void> {
    const { mouse, keyboard } = this.page;
    await mouse.move(from.x, from.y);
    if (key) await keyboard.down(key);
    await mouse.down({ button });
    for (let step = 1; step <= steps; step++) {
      const { x, y } = lerp(from, to, step / steps);
      await mouse.move(x, y);
      await this.waitFrames(1);
    }
    await mouse.up({ button });
    if (key) await keyboard.up(key);
    await this.waitFrames();
  }

  /** The centre of an element, e.g. of a thumbnail to drag from. */
  async centerOf(testID: string): Promise<Point> {
    const box = await this.frame.getByTestId(testID).last().boundingBox();
    if (!box) throw new Error(`${testID} is not on screen`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  }
}

function lerp(from: Point, to: Point, t: number): Point {
  return { x: from.x + (to.x - from.x) * t, y: from.y + (to.y - from.y) * t };
}
