import type { Figure } from './Figure';
import { runProgram } from './runProgram';

export const figures: Figure[] = [
  {
    name: 'painting frame, against JSON of the whole stroke (target: 0.5)',
    run: () => runProgram('paintFrame'),
  },
  { name: 'the same without a JIT', run: () => runProgram('paintFrame', ['--jitless']) },
];
