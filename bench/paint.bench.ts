import type { Benchmark } from './Benchmark';
import { runScript } from './runScript';

export const benchmarks: Benchmark[] = [
  {
    name: 'painting frame, against JSON of the whole stroke (target: 0.5)',
    run: () => runScript('paintFrame'),
  },
  { name: 'the same without a JIT', run: () => runScript('paintFrame', ['--jitless']) },
];
