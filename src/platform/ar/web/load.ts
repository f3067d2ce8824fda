import { absentModule } from '../absentModule';
import { makeEmitter } from '../emitter';
import type { BrowserAr, ViewOperations } from './BrowserAr';

export const emitter = makeEmitter();

/** A listener that fails must not keep the camera from going on. */
const tell = (event: string, payload?: unknown): void => {
  try {
    emitter.emit(event, payload);
  } catch (error) {
    reportError(error);
  }
};

const RETRY_MS = 2000;

type Ar = ViewOperations & Pick<BrowserAr, 'show' | 'visit'>;

let ready: Ar | undefined;
let loading: Promise<Ar> | undefined;

/** Tries until the code is there: nobody repeats what they have asked for meanwhile. */
async function fetchCode(): Promise<typeof import('./BrowserAr')> {
  for (;;) {
    try {
      return await import('./BrowserAr');
    } catch (error) {
      console.warn('The 3D view cannot be fetched yet', error);
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

async function load(): Promise<Ar> {
  const code = await fetchCode();
  try {
    ready = new code.BrowserAr(tell);
  } catch (error) {
    console.warn('There is no 3D view', error);
    const module = absentModule('This browser cannot show 3D. Please try another one.', tell);
    ready = { ...module, show: () => () => {}, visit() {} };
  }
  return ready;
}

/** At once where the code is there. What is asked for before is done in its order when it has come. */
export function withAr<T>(use: (ar: Ar) => T): T | Promise<T> {
  if (ready) return use(ready);
  loading ??= load();
  return loading.then(use);
}
