import { createServer } from 'node:net';
import { resolve } from 'node:path';
import { fail, root } from './ensureInstalled.mjs';

const DEFAULT_PORTS = { PORT: 8080, RELAY_PORT: 8088, RELAY_HTTP_PORT: 8089 };
export const portOf = (setting) => Number(process.env[setting] || DEFAULT_PORTS[setting]);

/** The service's port. */
export const port = portOf('PORT');

const isFree = (candidate) =>
  new Promise((resolve) => {
    const server = createServer().once('error', () => resolve(false));
    server.listen(candidate, process.env.LISTEN_HOST || '127.0.0.1', () => server.close(() => resolve(true)));
  });

const servesPage = (candidate) =>
  fetch(`http://localhost:${candidate}`, { signal: AbortSignal.timeout(2000) }).then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * Exits early if a port is in use or needed twice, or the data folder is in use, and prints how to change it.
 * `derivedPorts` follow from the service's port.
 */
export async function requireFreePorts(command, ...derivedPorts) {
  const needed = new Set();
  const problems = [];
  const settings = {};
  for (const setting of Object.keys(DEFAULT_PORTS)) {
    const before = problems.length;
    for (const candidate of [portOf(setting), ...(setting === 'PORT' ? derivedPorts : [])]) {
      if (needed.has(candidate)) problems.push(`Port ${candidate} is needed twice.`);
      else if (!(await isFree(candidate))) problems.push(`Port ${candidate} is used by another process.`);
      needed.add(candidate);
    }
    let suggestion = portOf(setting);
    if (problems.length > before) {
      while (needed.has(suggestion)) suggestion += 100;
      needed.add(suggestion);
    }
    if (suggestion !== DEFAULT_PORTS[setting]) settings[setting] = suggestion;
  }
  const { lockFolder } = await import('../service/store/lockFolder.mjs');
  const folder = resolve(root, process.env.DATA_FOLDER || '.data');
  let unlock;
  try {
    unlock = lockFolder(folder);
  } catch (error) {
    fail(error.message);
  }
  unlock?.();
  if (process.env.DATA_FOLDER) settings.DATA_FOLDER = process.env.DATA_FOLDER;
  if (!unlock) settings.DATA_FOLDER = `.data/${settings.PORT ?? port}`;
  const suggestion = Object.entries(settings).map(([name, value]) => `${name}=${value}`);
  // Unlike Git Bash, cmd and PowerShell cannot set a variable for one command.
  const otherCommand =
    process.platform === 'win32' && !process.env.MSYSTEM
      ? `cmd /c "${suggestion.map((setting) => `set ${setting}&& `).join('')}${command}"`
      : `${suggestion.join(' ')} ${command}`;
  if (!unlock) {
    let where = `with the data in ${folder}`;
    // `npm run dev` serves the app at the next port.
    for (const candidate of [port + 1, port])
      if (await servesPage(candidate)) where = `at http://localhost:${candidate}`;
    fail(
      `Plenoro may be running already, ${where}\nTo start another one, with its own data: ${otherCommand}`,
    );
  }
  if (problems.length > 0) fail(`${problems.join(' ')} Choose other settings: ${otherCommand}`);
}
