import type { Figure } from './Figure';
import { runProgram } from './runProgram';

export const figures: Figure[] = [
  { name: 'frame of the editor in a full space, everybody walking', run: () => runProgram('composerFrame') },
  { name: 'the same without a JIT (budget: 1.5 ms)', run: () => runProgram('composerFrame', ['--jitless']) },
];
