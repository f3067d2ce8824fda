import type { Benchmark } from './Benchmark';
import { runScript } from './runScript';

export const benchmarks: Benchmark[] = [
  {
    name: 'frame of the ball game at difficulty 100 in a full space (budget: 1.5 ms)',
    run: () => runScript('ballGameFrame'),
  },
  { name: 'the same without a JIT (budget: 4 ms)', run: () => runScript('ballGameFrame', ['--jitless']) },
];
