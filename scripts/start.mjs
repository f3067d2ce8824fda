import { ready } from './ready.mjs';

await ready();
const { build, TRIAL } = await import('./build.mjs');
const { runTogether, start, tool } = await import('./run.mjs');

const fresh = process.argv.includes('--fresh');
// The app is told where its live rooms are when they have been moved.
const env = { ...TRIAL.env };
if (process.env.RELAY_PORT) env.EXPO_PUBLIC_RELAY_SOCKET_PORT = process.env.RELAY_PORT;
if (process.env.RELAY_HTTP_PORT) env.EXPO_PUBLIC_RELAY_HTTP_PORT = process.env.RELAY_HTTP_PORT;
const webFolder = await build('web', { ...TRIAL, env });
const service = start(tool('tsx'), ['service/index.ts', ...(fresh ? ['--fresh'] : [])], {
  WEB_FOLDER: webFolder,
});

process.exitCode = await runTogether(service);
