import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { run } from './run.mjs';

export const root = fileURLToPath(new URL('..', import.meta.url));
const MIN_NODE_VERSION = [20, 19];

// npm may exit without signalling its children.
const parent = process.ppid;
setInterval(() => process.ppid !== parent && process.exit(1), 1000).unref();

/** Prints the message and exits. */
export function fail(message) {
  console.error(message);
  process.exit(1);
}

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major > MIN_NODE_VERSION[0] || (major === MIN_NODE_VERSION[0] && minor >= MIN_NODE_VERSION[1])) return;
  fail(
    `Plenoro needs Node.js ${MIN_NODE_VERSION.join('.')} or newer; this is ${process.versions.node}. Get one from nodejs.org.`,
  );
}

/** Checks the Node.js version, and installs the dependencies if the lockfile has changed. */
export async function ensureInstalled() {
  checkNode();
  const lockfileHash = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  const stamp = join(root, 'node_modules', '.plenoro-installed');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lockfileHash) return;
  console.log('Installing dependencies (the first time takes about a minute) ...');
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  // Update an existing installation instead of deleting it: a running process may be using it.
  const command = existsSync(join(root, 'node_modules')) ? 'install' : 'ci';
  const code = await run(npm, [command, '--no-audit', '--no-fund', '--loglevel=error']);
  if (code !== 0) fail('The installation failed. Fix the error above, then run the command again.');
  writeFileSync(stamp, lockfileHash);
}
