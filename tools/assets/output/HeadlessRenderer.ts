/*
 * Renders SVG markup and glTF models to PNG through one browser page that is opened on first use
 * and then reused. The page lives on a made-up host whose requests are answered from the project's
 * files, so fonts, modules and images load without a server. SVG is put into the page and captured
 * as a screenshot, while models go to a function that the page's script defines. Callers must
 * close the renderer to end the browser.
 */
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { launchBrowser } from '../../browser';
import { FONT_FILES } from '../kit/outlines';

const ROOT = fileURLToPath(new URL('../../../', import.meta.url));
/**
 * The `.invalid` ending is reserved and never resolves, so it cannot clash with a real site.
 */
const HOST = 'http://assets.invalid';
/**
 * The key of a font serves as both its family name and its path under `/fonts/`.
 */
const FONTS = Object.keys(FONT_FILES).map(
  (name) => `@font-face { font-family: ${name}; src: url(/fonts/${name}) }`,
);
const PAGE = `<!doctype html><style>body { margin: 0 } svg { display: block } ${FONTS.join(' ')}</style>
<script type="importmap">{"imports": {
  "three": "/node_modules/three/build/three.module.js",
  "three/addons/": "/node_modules/three/examples/jsm/"}}</script>
<script type="module" src="/tools/assets/output/headlessRenderer.page.js"></script><body>`;

export interface View {
  /** Degrees from +Z towards +X. */
  azimuth?: number;
  elevation?: number;
  /** The point of the first clip, from 0 to 1. */
  time?: number;
}

declare global {
  interface Window {
    renderModel(request: Required<View> & { text: string; buffer: string; size: number }): Promise<string>;
  }
}

/** Renders SVG and models to PNG in the test browser, which starts on first use. */
export class HeadlessRenderer {
  private browser?: Browser;
  private page?: Page;

  /** Text can use the font families of `FONT_FILES`; `href="/path"` reads a file of the project. */
  async svg(
    width: number,
    height: number,
    content: string,
    viewBox = `0 0 ${width} ${height}`,
  ): Promise<Buffer> {
    const page = await this.open();
    await page.setViewportSize({ width, height });
    await page.evaluate(async (markup) => {
      document.body.innerHTML = markup;
      const images = [...document.querySelectorAll('image')] as unknown as HTMLImageElement[];
      // Without this wait the screenshot could be taken before images and fonts are ready.
      await Promise.all([
        ...images.map((image) => image.decode()),
        ...[...document.fonts].map((font) => font.load()),
      ]);
    }, `<svg width="${width}" height="${height}" viewBox="${viewBox}">${content}</svg>`);
    // Leaves out the browser's white backdrop, so uncovered areas stay transparent.
    return page.screenshot({ omitBackground: true });
  }

  async model(gltf: { text: string; buffer: Buffer }, size: number, view: View = {}): Promise<Buffer> {
    // Values in `view` override the defaults before it. The buffer travels as base64 text, and the
    // PNG comes back the same way.
    const request = {
      azimuth: 22,
      elevation: 14,
      time: 0,
      ...view,
      size,
      text: gltf.text,
      buffer: gltf.buffer.toString('base64'),
    };
    const page = await this.open();
    return Buffer.from(await page.evaluate((data) => window.renderModel(data), request), 'base64');
  }

  /**
   * Does nothing if no browser was ever started.
   */
  async close(): Promise<void> {
    await this.browser?.close();
  }

  private async open(): Promise<Page> {
    if (this.page) return this.page;
    this.browser = await launchBrowser();
    const page = await this.browser.newPage();
    page.setDefaultTimeout(120_000);
    page.on('pageerror', (error) => console.error(error.message));
    await page.route(`${HOST}/**`, (route) => {
      const path = decodeURIComponent(new URL(route.request().url()).pathname);
      if (path === '/') return route.fulfill({ contentType: 'text/html', body: PAGE });
      const font = Object.entries(FONT_FILES).find(([name]) => path === `/fonts/${name}`);
      // A file that cannot be served becomes a 404 instead of an unhandled rejection.
      return route.fulfill({ path: font?.[1] ?? ROOT + path }).catch(() => route.fulfill({ status: 404 }));
    });
    await page.goto(HOST);
    // The page is stored only after its script has defined `renderModel`, so `model` can call it
    // at once.
    await page.waitForFunction(() => 'renderModel' in window);
    this.page = page;
    return page;
  }
}
