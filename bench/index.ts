import { readdir } from 'node:fs/promises';
import type { Figure } from './Figure';

const wanted = process.argv[2] ?? '';
const number = (value: number | undefined, unit: string) =>
  (value === undefined ? '' : `${value.toFixed(value < 10 ? 3 : 1)}${unit}`).padStart(12);

console.log(`${'figure'.padEnd(64)}${'time'.padStart(12)}${'floor'.padStart(12)}${'ratio'.padStart(12)}`);
for (const file of (await readdir(import.meta.dirname)).filter((name) => name.endsWith('.bench.ts')).sort()) {
  if (!file.includes(wanted)) continue;
  const { figures }: { figures: Figure[] } = await import(`./${file}`);
  for (const { name, run } of figures) {
    const { ms, floorMs, note } = await run();
    const ratio = floorMs ? ms / floorMs : undefined;
    console.log(
      `${name.padEnd(64)}${number(ms, ' ms')}${number(floorMs, ' ms')}${number(ratio, '')}  ${note ?? ''}`,
    );
  }
}
process.exit();
