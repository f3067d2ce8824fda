import type { Figure } from './Figure';
import { runProgram } from './runProgram';

const frame = (camera: 'still' | 'moving') => () => runProgram('notesFrame', ['--jitless'], camera);

export const figures: Figure[] = [
  { name: 'frame with 50 notes and a still camera, without a JIT', run: frame('still') },
  { name: 'the same with a moving camera (budget: 1.5 ms)', run: frame('moving') },
];
