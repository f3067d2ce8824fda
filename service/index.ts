import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const folder = (name: string) => fileURLToPath(new URL(`../${name}`, import.meta.url));
const port = (name: string) => (process.env[name] ? Number(process.env[name]) : undefined);

const webFolder = process.env.WEB_FOLDER ?? folder('.build/web');

// Set before the import: libraries read it once to drop their development checks.
process.env.NODE_ENV ??= 'production';
const { startService } = await import('./startService');

try {
  const service = await startService({
    port: port('PORT'),
    relayPort: port('RELAY_PORT'),
    relayHttpPort: port('RELAY_HTTP_PORT'),
    host: process.env.LISTEN_HOST,
    allowedHosts: process.env.ALLOWED_HOSTS?.split(','),
    dataFolder: process.env.DATA_FOLDER || folder('.data'),
    fresh: process.argv.includes('--fresh'),
    webFolder: existsSync(webFolder) ? webFolder : undefined,
    log: console.log,
  });
  // In development, the bundler serves the app.
  const what = process.env.WEB_FOLDER === '' ? 'Its service' : 'Plenoro';
  console.log(`${what} runs at ${service.url} (codes and notifications: ${service.url}/inbox)`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => service.close().then(() => process.exit(0)));
  }
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
}
