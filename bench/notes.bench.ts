import type { Benchmark } from './Benchmark';
import { runScript } from './runScript';

const frame = (camera: 'still' | 'moving') => () => runScript('notesFrame', ['--jitless'], camera);

export const benchmarks: Benchmark[] = [
  { name: 'frame with 50 notes and a still camera, without a JIT', run: frame('still') },
  { name: 'the same with a moving camera (budget: 1.5 ms)', run: frame('moving') },
];
