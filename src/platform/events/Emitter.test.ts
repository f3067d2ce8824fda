import { expect, test } from 'vitest';
import { Emitter } from './Emitter';

test('listeners run in registration order, and may add and remove each other during an emit', () => {
  const emitter = new Emitter<{ move: [x: number, y: number]; other: [] }>();
  const calls: string[] = [];
  const late = () => calls.push('late');
  const unsubscribe = emitter.on('move', (x, y) => {
    calls.push(`first ${x},${y}`);
    unsubscribe();
    stopThird();
    emitter.on('move', late);
  });
  emitter.on('move', () => calls.push('second'));
  const stopThird = emitter.on('move', () => calls.push('third'));
  emitter.on('other', () => calls.push('other'));

  emitter.emit('move', 1, 2);
  expect(calls.splice(0)).toEqual(['first 1,2', 'second']);
  emitter.emit('move', 3, 4);
  expect(calls.splice(0)).toEqual(['second', 'late']);
  emitter.off('move', late);
  emitter.emit('move', 5, 6);
  expect(calls).toEqual(['second']);
});

test('an error of a listener reaches the caller and leaves the emitter usable', () => {
  const emitter = new Emitter<{ save: [] }>();
  let failures = 1;
  let saves = 0;
  emitter.on('save', () => {
    if (failures-- > 0) throw new Error('disk full');
  });
  emitter.on('save', () => saves++);
  expect(() => emitter.emit('save')).toThrow('disk full');
  expect(saves).toBe(0);
  emitter.emit('save');
  expect(saves).toBe(1);
});
