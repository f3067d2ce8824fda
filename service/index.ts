import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { startService } from './startService';

const folder = (name: string) => fileURLToPath(new URL(`../${name}`, import.meta.url));
const webFolder = process.env.WEB_FOLDER ?? folder('.build/web');

try {
  const service = await startService({
    port: Number(process.env.PORT ?? 8080),
    host: process.env.HOST,
    dataFolder: process.env.DATA_FOLDER ?? folder('.data'),
    webFolder: existsSync(webFolder) ? webFolder : undefined,
    log: console.log,
  });
  console.log(`Plenoro runs at ${service.url}`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.once(signal, () => service.close().then(() => process.exit(0)));
  }
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exitCode = 1;
}
