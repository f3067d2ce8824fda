import { FORWARDED, QUIET, WRAPPED } from './operations';
import type { ArEmitter, ArModule } from './types';

/** Operations that are no-ops without AR. */
const quiet = new Set<string>(QUIET);

/** Fallback for devices without AR: camera operations fail with the given reason. */
export function absentModule(reason: string, emit: ArEmitter['emit']): ArModule {
  const fail = async () => {
    throw new Error(reason);
  };
  const operations = [...FORWARDED, ...WRAPPED].map((name) => [
    name,
    quiet.has(name) ? async () => {} : fail,
  ]);
  return {
    ...Object.fromEntries(operations),
    startARWithConfiguration: () => emit('DID_FAIL_WITH_ERROR', { message: reason }),
    rejectNativePromise: fail,
    throwNativeException() {},
  } as unknown as ArModule;
}
