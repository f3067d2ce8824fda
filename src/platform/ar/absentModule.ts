import { FORWARDED, QUIET, WRAPPED } from './operations';
import type { ArEmitter, ArModule } from './types';

/** What can be asked all the same: nothing is drawn. */
const quiet = new Set<string>(QUIET);

/** Stands in where a device has no AR: everything that needs the camera fails, for the reason given. */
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
