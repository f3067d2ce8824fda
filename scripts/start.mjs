import { ensureInstalled } from './ensureInstalled.mjs';
import { requireFreePorts } from './ports.mjs';

const fresh = process.argv.includes('--fresh');
await ensureInstalled();
await requireFreePorts(fresh ? 'npm run start:fresh' : 'npm start');
const { build, LOCAL_BUILD } = await import('./build.mjs');
const { runTogether, start, tool } = await import('./run.mjs');

const webFolder = await build('web', LOCAL_BUILD);
const service = start(tool('tsx'), ['service/index.ts', ...(fresh ? ['--fresh'] : [])], {
  WEB_FOLDER: webFolder,
});

process.exitCode = await runTogether(service);
