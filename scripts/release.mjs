import { ensureInstalled } from './ensureInstalled.mjs';

await ensureInstalled();
const { build } = await import('./build.mjs');

console.log(`Web: ${await build('web', { label: 'the web app' })}`);
console.log(`Android: ${await build('android', { label: 'the Android bundle' })}`);
