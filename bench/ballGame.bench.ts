import type { Figure } from './Figure';
import { runProgram } from './runProgram';

export const figures: Figure[] = [
  {
    name: 'frame of the ball game at difficulty 100 in a full space (budget: 1.5 ms)',
    run: () => runProgram('ballGameFrame'),
  },
  { name: 'the same without a JIT (budget: 4 ms)', run: () => runProgram('ballGameFrame', ['--jitless']) },
];
