import { ready } from './ready.mjs';

await ready();
const { run, tool } = await import('./run.mjs');

console.log('Types ...');
const types = await run(tool('tsc'), ['--noEmit']);
console.log('Lint and format ...');
const lint = await run(tool('biome'), ['check', '.']);
process.exitCode = types || lint;
