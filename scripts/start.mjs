import { ready } from './ready.mjs';

await ready();
const { build, TRIAL } = await import('./build.mjs');
const { start, tool } = await import('./run.mjs');

const fresh = process.argv.includes('--fresh');
const webFolder = await build('web', TRIAL);
const service = start(tool('tsx'), ['service/index.ts', ...(fresh ? ['--fresh'] : [])], {
  WEB_FOLDER: webFolder,
});

// The service ends by itself on the same key press; this waits for it, so that nothing is left running.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.kill(signal));
service.once('exit', (code) => process.exit(code ?? 0));
