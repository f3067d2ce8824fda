import { readdir } from 'node:fs/promises';
import type { Benchmark } from './Benchmark';

const filter = process.argv[2] ?? '';
const formatCell = (value: number | undefined, unit: string) =>
  (value === undefined ? '' : `${value.toFixed(value < 10 ? 3 : 1)}${unit}`).padStart(12);

console.log(
  `${'benchmark'.padEnd(64)}${'time'.padStart(12)}${'baseline'.padStart(12)}${'ratio'.padStart(12)}`,
);
for (const file of (await readdir(import.meta.dirname)).filter((name) => name.endsWith('.bench.ts')).sort()) {
  if (!file.includes(filter)) continue;
  const { benchmarks }: { benchmarks: Benchmark[] } = await import(`./${file}`);
  for (const { name, run } of benchmarks) {
    const { ms, baselineMs, note } = await run();
    const ratio = baselineMs ? ms / baselineMs : undefined;
    console.log(
      `${name.padEnd(64)}${formatCell(ms, ' ms')}${formatCell(baselineMs, ' ms')}${formatCell(ratio, '')}  ${note ?? ''}`,
    );
  }
}
process.exit();
