/*
 * Measures the space viewer in a real browser: time to the first frame, script work while nothing
 * moves, and what stays behind after switching spaces. The benchmarks get their pages from
 * `withService`, which installs `PROBE` in a new browser context. The probe leaves
 * `window.firstFrame` and `window.alive()` in the page to be read from outside, next to figures
 * from the browser's DevTools protocol.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { build as bundle } from 'esbuild';
import type { CDPSession, Page } from 'playwright-core';
import { redirectRelay } from '../e2e/redirectRelay';
import { COURTYARD, sampleSpace, Viewer } from '../e2e/Viewer';
import type { RunningService } from '../service/startService';
import { encodeUuidToShortId } from '../src/data/spaces/shortIds';
import { type Benchmark, type Measurement, median } from './Benchmark';
import { withApp } from './withApp';

const ROUNDS = 7;

/** Records when the first rendered frame ends, and counts live sockets, timers and WebGL contexts. */
const PROBE = `{
  window.__name = (fn) => fn;
  const { drawElements } = WebGL2RenderingContext.prototype;
  WebGL2RenderingContext.prototype.drawElements = function (...args) {
    WebGL2RenderingContext.prototype.drawElements = drawElements;
    drawElements.apply(this, args);
    queueMicrotask(() => {
      this.readPixels(0, 0, 1, 1, this.RGBA, this.UNSIGNED_BYTE, new Uint8Array(4));
      window.firstFrame = performance.now();
    });
  };
  const [contexts, sockets, intervals] = [[], [], new Set()];
  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (type, ...rest) {
    const context = getContext.call(this, type, ...rest);
    if (context && type === 'webgl2') contexts.push(new WeakRef(context));
    return context;
  };
  window.WebSocket = class extends WebSocket {
    constructor(...args) {
      super(...args);
      sockets.push(new WeakRef(this));
    }
  };
  const { setInterval, clearInterval } = window;
  window.setInterval = (...args) => { const id = setInterval(...args); intervals.add(id); return id; };
  window.clearInterval = (id) => { intervals.delete(id); clearInterval(id); };
  window.alive = () => ({
    contexts: contexts.filter((ref) => ref.deref()?.isContextLost() === false).length,
    sockets: sockets.filter((ref) => ref.deref()?.readyState < 2).length,
    timers: intervals.size,
  });
}`;

const BARE_PAGE = `
  import { PerspectiveCamera, Scene, WebGLRenderer } from 'three';
  import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
  const loading = new GLTFLoader().loadAsync(new URLSearchParams(location.search).get('mesh'));
  const renderer = new WebGLRenderer({ antialias: true });
  renderer.setSize(innerWidth, innerHeight);
  document.body.append(renderer.domElement);
  const camera = new PerspectiveCamera(74, innerWidth / innerHeight, 0.05, 2000);
  camera.position.set(0.9, 1.6, 3.7);
  camera.lookAt(0, 1.2, 0);
  loading.then(({ scene }) => renderer.render(new Scene().add(scene), camera));
`;

/** `newPage` opens a page with an empty cache. */
const withService = (run: (service: RunningService, newPage: () => Promise<Page>) => Promise<Measurement>) =>
  withApp(({ service, browser }) =>
    run(service, async () => {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
      await redirectRelay(context, service);
      // Init scripts run before the page's own, so the viewer gets the wrapped `getContext`,
      // `WebSocket` and `setInterval` from the start. The probe holds contexts and sockets by
      // `WeakRef`, so counting them does not keep them alive.
      await context.addInitScript(PROBE);
      return context.newPage();
    }),
  );

const firstFrame = () =>
  withService(async (service, newPage) => {
    // Code from stdin has no path of its own; `resolveDir` tells esbuild where to start looking
    // for `three`.
    const stdin = { contents: BARE_PAGE, resolveDir: import.meta.dirname };
    const { outputFiles } = await bundle({ stdin, bundle: true, minify: true, write: false });
    const bareServer = createServer((request, response) => {
      const isScript = request.url === '/bare.js';
      response.setHeader('Content-Type', isScript ? 'text/javascript' : 'text/html');
      response.end(isScript ? outputFiles[0]?.text : '<body><script src="/bare.js"></script>');
    });
    await once(bareServer.listen(0), 'listening');
    // Set by the first `.gltf` request of the app's page, then handed to the bare page so that
    // both draw the same mesh. The app must therefore load first in a round.
    let mesh = '';
    const open = async (url: string) => {
      const page = await newPage();
      page.on('request', (request) => {
        if (request.url().endsWith('.gltf')) mesh ||= request.url();
      });
      await page.goto(url, { waitUntil: 'commit' });
      // The page's clock starts with its navigation, so no start time is subtracted. The probe
      // takes the time in a microtask, after the synchronous render code has issued its other
      // draws, and reads back one pixel first, which makes the GPU finish them.
      const ms = await (await page.waitForFunction('window.firstFrame')).jsonValue();
      await page.context().close();
      return Number(ms);
    };
    const [times, baselines]: [number[], number[]] = [[], []];
    for (let round = 0; round < ROUNDS; round++) {
      times.push(await open(`${service.url}/s/${encodeUuidToShortId(COURTYARD)}`));
      baselines.push(
        await open(`http://localhost:${(bareServer.address() as AddressInfo).port}/?mesh=${mesh}`),
      );
    }
    bareServer.close();
    return {
      ms: median(times),
      baselineMs: median(baselines),
      note: 'baseline: a bare three.js page (goal: 1.5)',
    };
  });

const stillScene = () =>
  withService(async (service, newPage) => {
    const page = await newPage();
    const viewer = await Viewer.openAsOwner(page, service);
    await page.waitForLoadState('networkidle');
    await viewer.waitUntilIdle();
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');
    // The order matters: the script time is read last here and first after the wait, so the
    // `renderCount` calls stay outside the measured interval.
    const [frames, renders, before] = [
      300,
      await viewer.renderCount(),
      await metric(session, 'ScriptDuration'),
    ];
    await viewer.waitFrames(frames);
    // `ScriptDuration` is a running total in seconds: a rise of 0.15 over 300 frames gives 0.5 ms
    // per frame.
    const ms = (((await metric(session, 'ScriptDuration')) - before) * 1000) / frames;
    return { ms, note: `${(await viewer.renderCount()) - renders} of ${frames} frames rendered (goal: 0)` };
  });

/** Reuses one page, which is the worst case: closing a space in the app destroys its whole page. */
const twentySpaces = () =>
  withService(async (service, newPage) => {
    const page = await newPage();
    const viewer = await Viewer.openAsOwner(page, service);
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');
    const times: number[] = [];
    const openMore = async (count: number) => {
      for (let i = 0; i < count; i++) {
        const start = performance.now();
        // The page starts on the courtyard, so index 0 goes to the garden path and index 1 back.
        // Even counts end each batch on the courtyard: the two memory readings then compare the
        // same space, and the next batch starts with a real switch.
        await viewer.loadSpace(i % 2 ? COURTYARD : sampleSpace('garden-path'));
        times.push(performance.now() - start);
      }
      await page.waitForLoadState('networkidle');
      await viewer.waitUntilIdle();
      // Without a collection first, garbage would count as memory in use, and the probe's weak
      // references could still find dropped sockets and contexts.
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage');
      const alive: Record<string, number> = await page.evaluate('alive()');
      const counts = { ...alive, listeners: await metric(session, 'JSEventListeners') } as typeof alive;
      return { memory: usedSize + backingStorageSize, counts };
    };
    // The batches run one after the other and share `times`, so the median covers all 20 switches.
    // The first two loads are the reference for growth.
    const [early, late] = [await openMore(2), await openMore(18)];
    const leaked = Object.entries(late.counts).map(
      ([name, count]) => `${count - (early.counts[name] ?? 0)} ${name}`,
    );
    const growth = (late.memory / early.memory).toFixed(2);
    return {
      ms: median(times),
      note: `memory ${growth} x that after two (goal: 1.2); leaked ${leaked.join(', ')}`,
    };
  });

async function metric(session: CDPSession, name: string): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  // A name that the browser does not report gives 0, so a misspelt metric looks like a perfect
  // result.
  return metrics.find((entry) => entry.name === name)?.value ?? 0;
}

export const benchmarks: Benchmark[] = [
  { name: 'viewer: from a share link to the first frame of the place', run: firstFrame },
  { name: 'viewer: script time per frame of a still scene', run: stillScene },
  { name: 'viewer: opening the next space, 20 times', run: twentySpaces },
];
