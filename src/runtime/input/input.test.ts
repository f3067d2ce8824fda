import { expect, test } from 'vitest';
import { KeyCodes } from './codes';
import { InputEmitter } from './InputEmitter';
import { HardwareInputs, LifecycleInputs, makeInput, WebEventInputs } from './inputs';

test('input names and key codes, which hosts and pages share, are stable', () => {
  expect([LifecycleInputs.UI_UPDATE, WebEventInputs.TOUCH_END, HardwareInputs.TRACKING_UPDATED]).toEqual([
    'LIFECYCLE_UI_UPDATE',
    'WEB_TOUCH_END',
    'PLATFORM_TRACKING_UPDATED',
  ]);
  expect([KeyCodes.A, KeyCodes.Z, KeyCodes.DELETE]).toEqual([65, 90, 46]);
});

test('handlers run in registration order and may be added or removed during an emit', () => {
  const emitter = new InputEmitter();
  const calls: string[] = [];
  const late = () => calls.push('late');
  const removed = () => calls.push('gone');
  const first = emitter.on<string, string>(HardwareInputs.VIEWPORT_UPDATED, (camera: string) => {
    calls.push(camera);
    emitter.remove<string, string>(HardwareInputs.VIEWPORT_UPDATED, first);
    emitter.on(HardwareInputs.VIEWPORT_UPDATED, late);
    emitter.remove(HardwareInputs.VIEWPORT_UPDATED, removed);
  });
  emitter.on(makeInput('VIEWPORT_UPDATED'), () => calls.push('second'));
  emitter.on(HardwareInputs.VIEWPORT_UPDATED, removed);
  emitter.emit<string>('VIEWPORT_UPDATED', 'camera');
  emitter.emit<string>('VIEWPORT_UPDATED');
  emitter.removeAllListeners();
  emitter.emit<string>('VIEWPORT_UPDATED');
  expect(calls).toEqual(['camera', 'second', 'second', 'late']);
});
