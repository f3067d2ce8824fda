import { execFileSync } from 'node:child_process';
import { build } from 'esbuild';
import type { Cost, Figure } from './Figure';

const PROGRAM = '.build/bench/composerFrame.mjs';

/** The editor imports React Native, so the program is bundled as the web build is. */
async function measureFrame(...nodeFlags: string[]): Promise<Cost> {
  await build({
    entryPoints: ['bench/composerFrame.ts'],
    outfile: PROGRAM,
    bundle: true,
    format: 'esm',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.js', '.json'],
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"' },
    banner: { js: 'globalThis.window = { innerWidth: 390, innerHeight: 844 };' },
    logLevel: 'error',
  });
  const output = execFileSync(process.execPath, [...nodeFlags, PROGRAM], { encoding: 'utf8', stdio: 'pipe' });
  return JSON.parse(output.trim().split('\n').at(-1) ?? '');
}

export const figures: Figure[] = [
  { name: 'frame of the editor in a full space, everybody walking', run: () => measureFrame() },
  { name: 'the same without a JIT (budget: 1.5 ms)', run: () => measureFrame('--jitless') },
];
