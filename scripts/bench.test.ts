import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { bundleScripts } from '../bench/runScript';

test('the scripts of the benchmarks can be bundled', async () => {
  const files = readdirSync('bench').filter((name) => name.endsWith('.bench.ts'));
  const benchmarks = files.map((name) => readFileSync(`bench/${name}`, 'utf8')).join();
  const names = new Set(benchmarks.match(/(?<=runScript\(')\w+/g));
  const { outputFiles } = await bundleScripts([...names], false);
  expect(outputFiles).toHaveLength(names.size);
});
