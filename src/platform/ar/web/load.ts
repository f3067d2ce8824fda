import { makeEmitter } from '../emitter';
import type { BrowserAr } from './BrowserAr';

export const emitter = makeEmitter();

/** A listener that fails must not keep the camera from going on. */
const tell = (event: string, payload?: unknown): void => {
  try {
    emitter.emit(event, payload);
  } catch (error) {
    reportError(error);
  }
};

let ready: BrowserAr | undefined;
let loading: Promise<BrowserAr> | undefined;

/** Fetches the 3D code when it is first needed, and again when that has failed. */
function load(): Promise<BrowserAr> {
  if (loading) return loading;
  const started = import('./BrowserAr').then((code) => new code.BrowserAr(tell));
  loading = started;
  started.then(
    (ar) => {
      ready = ar;
    },
    () => {
      loading = undefined;
    },
  );
  return started;
}

/** At once where the code is there. What is asked for before is done in its order when it has come. */
export function withAr<T>(use: (ar: BrowserAr) => T): T | Promise<T> {
  return ready ? use(ready) : load().then(use);
}
