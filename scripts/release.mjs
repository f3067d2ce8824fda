import { ready } from './ready.mjs';

await ready();
const { build } = await import('./build.mjs');

console.log(`Web: ${await build('web', { label: 'the web app' })}`);
console.log(`Android: ${await build('android', { label: "the phone's bundle" })}`);
