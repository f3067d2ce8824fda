import { ensureInstalled, root } from './ensureInstalled.mjs';
import { checkLayers } from './layers.mjs';

await ensureInstalled();
const { run, tool } = await import('./run.mjs');

console.log('Checking types, lint, format, unused code and import layers ...');
const exitCodes = await Promise.all([
  run(tool('tsc'), ['--noEmit']),
  run('node', ['scripts/schemaTypes.mjs', '--check']),
  run(tool('biome'), ['check', '.']),
  run(tool('knip'), ['--cache', '--no-progress']),
]);
const violations = checkLayers(root);
for (const violation of violations) console.error(violation);
process.exitCode = Math.max(...exitCodes, violations.length ? 1 : 0);
