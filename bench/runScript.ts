import { execFileSync } from 'node:child_process';
import { build } from 'esbuild';
import type { Measurement } from './Benchmark';

/**
 * Runs a script in this folder that prints a measurement. The editor imports React Native, so it is bundled for the
 * web.
 */
export async function runScript(
  name: string,
  nodeFlags: string[] = [],
  ...args: string[]
): Promise<Measurement> {
  const outfile = `.build/bench/${name}.mjs`;
  await build({
    entryPoints: [`bench/${name}.ts`],
    outfile,
    bundle: true,
    format: 'esm',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js', '.json'],
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    banner: { js: 'globalThis.window = { innerWidth: 390, innerHeight: 844 };' },
    logLevel: 'error',
  });
  const output = execFileSync(process.execPath, [...nodeFlags, outfile, ...args], {
    encoding: 'utf8',
    stdio: 'pipe',
  });
  return JSON.parse(output.trim().split('\n').at(-1) ?? '');
}
