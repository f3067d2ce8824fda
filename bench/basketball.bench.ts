import type { Benchmark } from './Benchmark';
import { runScript } from './runScript';

export const benchmarks: Benchmark[] = [
  {
    name: 'frame of basketball with 4 players and 20 balls (budget: 1.5 ms)',
    run: () => runScript('basketballFrame'),
  },
  { name: 'the same without a JIT (budget: 4 ms)', run: () => runScript('basketballFrame', ['--jitless']) },
  {
    name: '600 fixed steps without bodies and without a JIT, against an empty listener',
    run: () => runScript('idlePhysics', ['--jitless']),
  },
];
