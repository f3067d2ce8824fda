/*
 * Loads the app's root page and `/health` in turn, five times each, on one service and browser,
 * and reports the median wait for text on each. Scripts are sized after the clock stops, so that
 * adds nothing to the times.
 */
import { type Benchmark, median } from './Benchmark';
import { withApp } from './withApp';

/** Time from opening the page to its first text, with a running service. The baseline is a plain text page. */
const firstScreen = () =>
  withApp(async ({ url, browser }) => {
    let scriptBytes = 0;
    /** Waits for the first text, with empty browser storage. */
    const open = async (path: string) => {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
      const page = await context.newPage();
      const start = performance.now();
      await page.goto(url + path);
      await page.waitForFunction(() =>
        (document.getElementById('root') ?? document.body).textContent?.trim(),
      );
      const ms = performance.now() - start;
      // `||=` keeps the first non-zero sum, which the first load of `/` sets if it fetched
      // scripts; later loads then skip the query. `encodedBodySize` is the size before
      // decompression.
      scriptBytes ||= await page.evaluate(() =>
        performance
          .getEntriesByType('resource')
          .filter(({ name }) => name.endsWith('.js'))
          .reduce((sum, entry) => sum + (entry as PerformanceResourceTiming).encodedBodySize, 0),
      );
      await context.close();
      return ms;
    };
    const times: number[] = [];
    const baselines: number[] = [];
    for (let i = 0; i < 5; i += 1) {
      times.push(await open('/'));
      baselines.push(await open('/health'));
    }
    const [ms, baselineMs] = [median(times), median(baselines)];
    return {
      ms,
      baselineMs,
      note: `first scripts: ${Math.round(scriptBytes / 1024)} KB compressed (goals: 1500 ms, 600 KB)`,
    };
  });

export const benchmarks: Benchmark[] = [
  { name: 'start: opening the page to the first screen', run: firstScreen },
];
