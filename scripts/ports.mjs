import { createServer } from 'node:net';
import { fail } from './ensureInstalled.mjs';

const DEFAULT_PORTS = { PORT: 8080, RELAY_PORT: 8088, RELAY_HTTP_PORT: 8089 };
const portOf = (setting) => Number(process.env[setting] || DEFAULT_PORTS[setting]);

/** The service's port. */
export const port = portOf('PORT');

const isFree = (candidate) =>
  new Promise((resolve) => {
    const server = createServer().once('error', () => resolve(false));
    server.listen(candidate, process.env.LISTEN_HOST || '127.0.0.1', () => server.close(() => resolve(true)));
  });

/** Exits early if ports are in use, and prints how to change them. `derivedPorts` follow from the service's port. */
export async function requireFreePorts(command, ...derivedPorts) {
  const taken = [];
  const settings = [];
  for (const setting of Object.keys(DEFAULT_PORTS)) {
    const before = taken.length;
    for (const candidate of [portOf(setting), ...(setting === 'PORT' ? derivedPorts : [])]) {
      if (!(await isFree(candidate))) taken.push(candidate);
    }
    if (taken.length > before) settings.push(`${setting}=${portOf(setting) + 100}`);
    else if (portOf(setting) !== DEFAULT_PORTS[setting]) settings.push(`${setting}=${portOf(setting)}`);
  }
  if (taken.length === 0) return;
  const [ports, it] = taken.length > 1 ? ['Ports', 'them'] : ['Port', 'it'];
  fail(
    `${ports} in use already: ${taken.join(', ')}. Stop the process using ${it}, or choose other ports: ${settings.join(' ')} ${command}`,
  );
}
