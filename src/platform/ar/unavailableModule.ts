import { CAMERA_INDEPENDENT, FORWARDED, WRAPPED } from './operations';
import type { ArEmitter, ArModule } from './types';

/** Operations that are no-ops without AR. */
const noops = new Set<string>(CAMERA_INDEPENDENT);

/** Fallback for devices without AR: camera operations fail with the given reason. */
export function unavailableModule(reason: string, emit: ArEmitter['emit']): ArModule {
  const fail = async () => {
    throw new Error(reason);
  };
  const operations = [...FORWARDED, ...WRAPPED].map((name) => [
    name,
    noops.has(name) ? async () => {} : fail,
  ]);
  return {
    ...Object.fromEntries(operations),
    startARWithConfiguration: () => emit('DID_FAIL_WITH_ERROR', { message: reason }),
    rejectNativePromise: fail,
    throwNativeException() {},
  } as unknown as ArModule;
}
