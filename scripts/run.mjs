import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));

/** The signals that terminate this process. */
export const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'];

/** Spawns a process in the project folder. It is killed when this process exits. */
export function start(command, args, env = {}, stdio = 'inherit') {
  const child = spawn(command, args, {
    cwd: root,
    stdio,
    env: { ...process.env, ...env },
    shell: process.platform === 'win32',
  });
  const kill = () => child.kill();
  process.once('exit', kill);
  child.once('exit', () => process.off('exit', kill));
  return child;
}

/** Runs a process to completion and resolves to its exit code. */
export function run(command, args, env) {
  return new Promise((resolve, reject) => {
    start(command, args, env)
      .once('error', reject)
      .once('exit', (code, signal) => resolve(code ?? (signal ? 1 : 0)));
  });
}

/** Returns the path of a binary in node_modules. */
export const tool = (name) =>
  join(root, 'node_modules', '.bin', process.platform === 'win32' ? `${name}.cmd` : name);

/** Waits until one child exits or this process is signalled, then kills all children. */
export async function runTogether(...children) {
  const stop = () => {
    for (const child of children) child.kill();
  };
  for (const signal of SIGNALS) process.on(signal, stop);
  const code = await Promise.race(
    children.map((child) => new Promise((resolve) => child.once('exit', resolve))),
  );
  stop();
  return code ?? 0;
}
