import { reportWarning } from '#/renderer/reportWarning';
import { absentModule } from '../absentModule';
import { makeEmitter } from '../emitter';
import type { BrowserAr, ViewOperations } from './BrowserAr';

export const emitter = makeEmitter();

/** A throwing listener must not stop the frame loop. */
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

/** Retries until the chunk loads, because callers do not repeat queued calls. */
async function fetchCode(): Promise<typeof import('./BrowserAr')> {
  for (;;) {
    try {
      return await import('./BrowserAr');
    } catch (error) {
      reportWarning('Failed to preload the 3D view', error);
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

async function load(): Promise<Ar> {
  const code = await fetchCode();
  try {
    ready = new code.BrowserAr(tell);
  } catch (error) {
    reportWarning('Failed to start the 3D view', error);
    const module = absentModule('This browser cannot show 3D. Please try another one.', tell);
    ready = { ...module, show: () => () => {}, visit() {} };
  }
  return ready;
}

/** Runs synchronously once the chunk is loaded; earlier calls are queued in order. */
export function withAr<T>(use: (ar: Ar) => T): T | Promise<T> {
  if (ready) return use(ready);
  loading ??= load();
  return loading.then(use);
}
