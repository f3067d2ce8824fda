import { expect, test } from 'vitest';
import { InputEmitter, LifecycleInputs } from '#/runtime';
import { SchedulerController } from './SchedulerController';

test('calls back once after the delay in scene time, and never after it is stopped', () => {
  const emitter = new InputEmitter();
  let now = 100;
  const scheduler = new SchedulerController(emitter, { time: () => now });
  const fired: string[] = [];
  const step = (seconds: number) => {
    now += seconds;
    emitter.emit(LifecycleInputs.FIXED_UPDATE, { deltaTime: 1 / 60 });
  };
  scheduler.schedule({ delay: 2, onComplete: () => fired.push('two') });
  scheduler.schedule({ delay: 5, onComplete: () => fired.push('five') });
  for (const seconds of [1, 0, 1, 1]) step(seconds);
  expect(fired).toEqual(['two']);
  scheduler.unregisterInputHandlers();
  step(9);
  expect(fired).toEqual(['two']);
});
