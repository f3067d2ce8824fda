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
    tool('vite'),
    ['--port', String(appPort), '--strictPort', '--logLevel', 'warn'],
    {
      ...LOCAL_BUILD.env,
      // The inbox serves its sample contacts only to pages of the service's own origin.
      EXPO_PUBLIC_ADDRESS_BOOK_URL: '',
      EXPO_PUBLIC_SERVICE_PORT: String(port),
    },
    ['ignore', 'inherit', 'inherit'],
  ),
];
console.log(`Plenoro with live reload: http://localhost:${appPort}`);

process.exitCode = await runTogether(...children);
