import { ready } from './ready.mjs';

await ready();
const { run, tool } = await import('./run.mjs');

process.exitCode = await run(tool('tsx'), ['bench/index.ts', ...process.argv.slice(2)]);
