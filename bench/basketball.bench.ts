import type { Figure } from './Figure';
import { runProgram } from './runProgram';

export const figures: Figure[] = [
  {
    name: 'frame of basketball with 4 players and 20 balls (budget: 1.5 ms)',
    run: () => runProgram('basketballFrame'),
  },
  { name: 'the same without a JIT (budget: 4 ms)', run: () => runProgram('basketballFrame', ['--jitless']) },
  {
    name: '600 fixed steps without bodies and without a JIT, against an empty listener',
    run: () => runProgram('idlePhysics', ['--jitless']),
  },
];
