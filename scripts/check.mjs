import { ensureInstalled, root } from './ensureInstalled.mjs';
import { checkLayers } from './layers.mjs';

await ensureInstalled();
const { run, tool } = await import('./run.mjs');

console.log('Types ...');
const [types, schema] = await Promise.all([
  run(tool('tsc'), ['--noEmit']),
  run('node', ['scripts/schemaTypes.mjs', '--check']),
]);
console.log('Lint and format ...');
const lint = await run(tool('biome'), ['check', '.']);
console.log('Layers ...');
const violations = checkLayers(root);
for (const violation of violations) console.error(violation);
process.exitCode = types || schema || lint || (violations.length ? 1 : 0);
