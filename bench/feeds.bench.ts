import { gzipSync } from 'node:zlib';
import type { BrowserContext, Page } from 'playwright-core';
import { User } from '../e2e/User';
import { type Benchmark, type Measurement, median } from './Benchmark';
import { withApp } from './withApp';

const LIST = '[data-testid="popular_space_feed"]';

/** Runs `work` in a browser context that is signed in, with no page open. */
const signedIn = (work: (context: BrowserContext) => Promise<Measurement>) =>
  withApp(async ({ url, browser }) => {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 }, baseURL: url });
    const page = await context.newPage();
    await new User(page).logIn();
    await page.close();
    return work(context);
  });

/** Resolves to the time from the start of navigation until an uncovered video presents a frame after its first. */
function waitForPlayback(page: Page): Promise<number> {
  return page.evaluate(async () => {
    // Players ignore the pointer, so `elementFromPoint` would return what they cover.
    const style = new CSSStyleSheet();
    style.replaceSync('video { pointer-events: auto !important }');
    document.adoptedStyleSheets.push(style);
    for (;;) {
      await new Promise(requestAnimationFrame);
      const video = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
      if (!(video instanceof HTMLVideoElement && video.checkVisibility({ opacityProperty: true }))) continue;
      for (;;) {
        const { presentedFrames } = await new Promise<VideoFrameCallbackMetadata>((resolve) =>
          video.requestVideoFrameCallback((_, frame) => resolve(frame)),
        );
        if (presentedFrames > 1) return performance.now();
      }
    }
  });
}

async function firstFrame(context: BrowserContext): Promise<Measurement> {
  let stream = '';
  let scriptBytes = 0;
  /** Opens a page with an empty HTTP cache. */
  const open = async (path: string, prepare: (page: Page) => unknown) => {
    const page = await context.newPage();
    await (await context.newCDPSession(page)).send('Network.clearBrowserCache');
    await prepare(page);
    await page.goto(path, { waitUntil: 'commit' });
    return { page, ms: await waitForPlayback(page) };
  };
  const times: number[] = [];
  const feedTimes: number[] = [];
  const baselines: number[] = [];
  for (let round = 0; round < 11; round++) {
    const app = await open('/', (page) =>
      page.on('request', (request) => {
        if (request.url().endsWith('.m3u8')) stream ||= request.url();
      }),
    );
    times.push(app.ms);
    const feed = await app.page.waitForFunction(
      (selector) => document.querySelector(selector) && performance.now(),
      `${LIST} video`,
    );
    const feedMs = (await feed.jsonValue()) as number;
    feedTimes.push(feedMs);
    const scripts = await app.page.evaluate(
      (until) =>
        performance
          .getEntriesByType('resource')
          .filter(({ name, startTime }) => name.endsWith('.js') && startTime < until)
          .map(({ name }) => name),
      Math.max(app.ms, feedMs),
    );
    await app.page.close();
    scriptBytes = 0;
    for (const url of new Set(scripts))
      scriptBytes += gzipSync(await (await fetch(url)).arrayBuffer()).length;

    const body = `<video src="${stream}" muted autoplay playsinline style="width:390px;height:788px"></video>`;
    const bare = await open('/bare', (page) =>
      page.route('/bare', (route) => route.fulfill({ contentType: 'text/html', body })),
    );
    baselines.push(bare.ms);
    await bare.page.close();
  }
  const fastest = [times, baselines].map((values) => Math.min(...values));
  return {
    ms: median(times),
    baselineMs: median(baselines),
    note: `fastest ${fastest.map(Math.round).join(' ms against ')} ms; feed controls after ${Math.round(median(feedTimes))} ms; scripts: ${Math.round(scriptBytes / 1024)} KB compressed (goals: ratio 2.5, 600 KB)`,
  };
}

/** Opens the popular feed with `count` loaded spaces, copied from its first page. */
async function openFeed(context: BrowserContext, count: number) {
  const page = await context.newPage();
  await page.route('**/graphql', async (route) => {
    const { operationName, variables } = route.request().postDataJSON();
    if (operationName !== 'SpaceFeed' || variables.filters.type !== 'BEST') return route.continue();
    const json = await (await route.fetch()).json();
    const feed = json.data.getSpaceFeed;
    feed.pageInfo.hasNextPage = false;
    feed.edges = Array.from({ length: count }, (_, index) => {
      const edge = feed.edges[index % feed.edges.length];
      return { ...edge, node: { ...edge.node, id: crypto.randomUUID() } };
    });
    await route.fulfill({ json });
  });
  await page.goto('/');
  await page.locator(`${LIST} video`).first().waitFor();
  await waitForPlayback(page);
  const session = await context.newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });

  return {
    page,
    session,
    async metric(...names: string[]): Promise<number> {
      const { metrics } = await session.send('Performance.getMetrics');
      return metrics.reduce((sum, { name, value }) => sum + (names.includes(name) ? value : 0), 0);
    },
    /** Scrolls to an item and waits until its trailer plays. */
    swipeTo: (index: number) =>
      page.locator(LIST).evaluate(async (list, to) => {
        list.scrollTop = to * list.clientHeight;
        for (;;) {
          await new Promise(requestAnimationFrame);
          const playing = [...list.querySelectorAll('video')].find((video) => !video.paused);
          if (playing && Math.abs(playing.getBoundingClientRect().top) < 1) return;
        }
      }, index),
  };
}

/** The CPU time of scripts, style and layout per swipe. */
async function swipeTime(context: BrowserContext, count: number): Promise<number> {
  const feed = await openFeed(context, count);
  const work = () => feed.metric('ScriptDuration', 'LayoutDuration', 'RecalcStyleDuration');
  const rounds: number[] = [];
  const path = [1, 2, 3, 4, 5, 4, 3, 2, 1, 0];
  for (let round = 0; round < 5; round++) {
    const before = await work();
    for (const index of path) await feed.swipeTo(index);
    rounds.push((((await work()) - before) * 1000) / path.length);
  }
  await feed.page.close();
  return median(rounds);
}

async function memory(context: BrowserContext): Promise<Measurement> {
  const feed = await openFeed(context, 500);
  const sizes: number[] = [];
  const start = performance.now();
  for (let index = 1; index <= 200; index++) {
    await feed.swipeTo(index);
    if (index !== 20 && index !== 200) continue;
    await feed.session.send('HeapProfiler.collectGarbage');
    sizes.push((await feed.metric('JSHeapUsedSize')) / 2 ** 20);
  }
  const [early = 0, late = 0] = sizes;
  return {
    ms: performance.now() - start,
    note: `heap: ${early.toFixed(1)} MB after 20, ${late.toFixed(1)} MB after 200, ratio ${(late / early).toFixed(2)} (goal 1.3)`,
  };
}

export const benchmarks: Benchmark[] = [
  { name: 'feeds: opening the page to a playing trailer', run: () => signedIn(firstFrame) },
  {
    name: 'feeds: a swipe with 500 spaces loaded (baseline: with 10)',
    run: () =>
      signedIn(async (context) => ({
        ms: await swipeTime(context, 500),
        baselineMs: await swipeTime(context, 10),
        note: '(goal: ratio 1.5)',
      })),
  },
  { name: 'feeds: 200 swipes', run: () => signedIn(memory) },
];
