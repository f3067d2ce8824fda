import { Emitter } from '../events/Emitter';
import type { ArEmitter } from './types';

export function makeEmitter(): ArEmitter {
  const emitter = new Emitter<Record<string, [payload: never]>>();
  return {
    addListener(event, listener) {
      // A function of its own, since each subscription of a shared listener ends separately.
      return { remove: emitter.on(event, (payload) => listener(payload)) };
    },
    emit: (event, payload) => emitter.emit(event, payload as never),
  };
}
