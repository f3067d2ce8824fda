import { localAddress } from '../service/http/localAddress.mjs';
import { ensureInstalled, fail } from './ensureInstalled.mjs';
import { port, requireFreePorts } from './ports.mjs';

const host = localAddress();
if (!host) fail('This machine is not on a network. Join the same Wi-Fi as the phone, or set LAN_ADDRESS.');
process.env.LISTEN_HOST = '0.0.0.0';

await ensureInstalled();
const metroPort = port + 1;
await requireFreePorts('npm run phone', metroPort);
const { build, LOCAL_BUILD } = await import('./build.mjs');
const { runTogether, start, tool } = await import('./run.mjs');
const { qrCode } = await import('./qrCode.mjs');

const serviceUrl = `http://${host}:${port}`;
const expoUrl = `exp://${host}:${metroPort}`;
// The phone's browser and the app's web view (the space viewer) load the web build from the service.
const webFolder = await build('web', LOCAL_BUILD);
const children = [
  start(tool('tsx'), ['service/index.ts'], { WEB_FOLDER: webFolder }),
  start(
    tool('expo'),
    ['start', '--go', '--port', String(metroPort)],
    {
      ...LOCAL_BUILD.env,
      EXPO_NO_TELEMETRY: '1',
      EXPO_PUBLIC_SERVICE_URL: serviceUrl,
      REACT_NATIVE_PACKAGER_HOSTNAME: host,
    },
    // Without a terminal Expo prints no second QR code and does not clear the screen.
    ['ignore', 'pipe', 'inherit'],
  ),
];
children[1].stdout.pipe(process.stdout);

console.log(`
${qrCode(expoUrl)}

Expo Go:          scan the code, or open ${expoUrl}
Phone's browser:  ${serviceUrl}
Sign-in codes:    ${serviceUrl}/inbox

Warning: everyone on this network can read the inbox, and so sign in to any account.
`);

process.exitCode = await runTogether(...children);
