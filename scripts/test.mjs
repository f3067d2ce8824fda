import { ready } from './ready.mjs';

await ready();
const { run, tool } = await import('./run.mjs');

process.exitCode = await run(tool('vitest'), [
  'run',
  '--reporter=default',
  '--reporter=./scripts/plainCount.mjs',
  ...process.argv.slice(2),
]);
