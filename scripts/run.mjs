import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));

/** What tells this program to end. */
export const SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP'];

/** Starts a program in the project's folder; it ends when this one does. */
export function start(command, args, env = {}, stdio = 'inherit') {
  const child = spawn(command, args, {
    cwd: root,
    stdio,
    env: { ...process.env, ...env },
    shell: process.platform === 'win32',
  });
  const end = () => child.kill();
  process.once('exit', end);
  child.once('exit', () => process.off('exit', end));
  return child;
}

/** Runs a program to its end and gives its exit code. */
export function run(command, args, env) {
  return new Promise((resolve, reject) => {
    start(command, args, env)
      .once('error', reject)
      .once('exit', (code, signal) => resolve(code ?? (signal ? 1 : 0)));
  });
}

/** A program that came with the project's dependencies. */
export const tool = (name) =>
  join(root, 'node_modules', '.bin', process.platform === 'win32' ? `${name}.cmd` : name);

/** Waits until the first of these programs ends, or this one is told to, and then ends them all. */
export async function runTogether(...children) {
  const stop = () => {
    for (const child of children) child.kill();
  };
  for (const signal of SIGNALS) process.on(signal, stop);
  const code = await Promise.race(children.map((child) => new Promise((ended) => child.once('exit', ended))));
  stop();
  return code ?? 0;
}
