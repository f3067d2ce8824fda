import { ensureInstalled } from './ensureInstalled.mjs';

await ensureInstalled();
const { run, tool } = await import('./run.mjs');

process.exitCode = await run(tool('tsx'), ['bench/index.ts', ...process.argv.slice(2)]);
