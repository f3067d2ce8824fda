import type { Benchmark } from './Benchmark';
import { runScript } from './runScript';

export const benchmarks: Benchmark[] = [
  { name: 'frame of the editor in a full space, all users moving', run: () => runScript('composerFrame') },
  { name: 'the same without a JIT (budget: 1.5 ms)', run: () => runScript('composerFrame', ['--jitless']) },
];
