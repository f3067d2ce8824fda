import { createServer } from 'node:net';
import { fail } from './ready.mjs';

const USUAL = { PORT: 8080, RELAY_PORT: 8088, RELAY_HTTP_PORT: 8089 };
const chosen = (setting) => Number(process.env[setting] || USUAL[setting]);

/** The service's port. */
export const port = chosen('PORT');

const isFree = (wanted) =>
  new Promise((resolve) => {
    const server = createServer().once('error', () => resolve(false));
    server.listen(wanted, process.env.LISTEN_HOST || '127.0.0.1', () => server.close(() => resolve(true)));
  });

/** Exits early if ports are in use, and prints how to change them. `derivedPorts` follow from the service's port. */
export async function needPorts(command, ...others) {
  const taken = [];
  const settings = [];
  for (const setting of Object.keys(USUAL)) {
    const before = taken.length;
    for (const wanted of [chosen(setting), ...(setting === 'PORT' ? others : [])]) {
      if (!(await isFree(wanted))) taken.push(wanted);
    }
    if (taken.length > before) settings.push(`${setting}=${chosen(setting) + 100}`);
    else if (chosen(setting) !== USUAL[setting]) settings.push(`${setting}=${chosen(setting)}`);
  }
  if (taken.length === 0) return;
  const [ports, it] = taken.length > 1 ? ['Ports', 'them'] : ['Port', 'it'];
  fail(
    `${ports} in use already: ${taken.join(', ')}. Stop what holds ${it}, or move Plenoro: ${settings.join(' ')} ${command}`,
  );
}
