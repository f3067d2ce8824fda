import { ensureInstalled } from './ensureInstalled.mjs';
import { port, requireFreePorts } from './ports.mjs';

await ensureInstalled();
const { LOCAL_BUILD } = await import('./build.mjs');
const { runTogether, start, tool } = await import('./run.mjs');

const appPort = port + 1;
await requireFreePorts('npm run dev', appPort);
const children = [
  start(tool('tsx'), ['watch', '--clear-screen=false', 'service/index.ts'], {
    PORT: String(port),
    WEB_FOLDER: '',
  }),
  start(
    tool('expo'),
    ['start', '--web', '--port', String(appPort)],
    {
      BROWSER: 'none',
      EXPO_NO_TELEMETRY: '1',
      ...LOCAL_BUILD.env,
      EXPO_PUBLIC_SERVICE_PORT: String(port),
    },
    ['ignore', 'inherit', 'inherit'],
  ),
];
console.log(`Plenoro with live reload: http://localhost:${appPort}`);

process.exitCode = await runTogether(...children);
