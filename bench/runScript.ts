import { execFileSync } from 'node:child_process';
import { build } from 'esbuild';
import type { Measurement } from './Benchmark';

const OUTPUT_FOLDER = '.build/bench';

/** Bundles scripts of this folder. The editor imports React Native, so this is done for the web. */
export const bundleScripts = (names: readonly string[], write = true) =>
  build({
    entryPoints: names.map((name) => `bench/${name}.ts`),
    outdir: OUTPUT_FOLDER,
    outExtension: { '.js': '.mjs' },
    write,
    bundle: true,
    format: 'esm',
    loader: { '.ttf': 'empty' },
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js', '.json'],
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    banner: { js: 'globalThis.window = { innerWidth: 390, innerHeight: 844 };' },
    logLevel: 'error',
  });

/** Runs a script in this folder that prints a measurement. */
export async function runScript(
  name: string,
  nodeFlags: string[] = [],
  ...args: string[]
): Promise<Measurement> {
  await bundleScripts([name]);
  const output = execFileSync(process.execPath, [...nodeFlags, `${OUTPUT_FOLDER}/${name}.mjs`, ...args], {
    encoding: 'utf8',
    stdio: 'pipe',
  });
  return JSON.parse(output.trim().split('\n').at(-1) ?? '');
}
