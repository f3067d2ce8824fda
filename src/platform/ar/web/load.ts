import { reportWarning } from '#/renderer/reportWarning';
import { makeEmitter } from '../emitter';
import { unavailableModule } from '../unavailableModule';
import type { BrowserAr, ViewOperations } from './BrowserAr';

export const emitter = makeEmitter();

/** A throwing listener must not stop the frame loop. */
const safeEmit = (event: string, payload?: unknown): void => {
  try {
    emitter.emit(event, payload);
  } catch (error) {
    reportError(error);
  }
};

const RETRY_MS = 2000;

export type Ar = ViewOperations & Pick<BrowserAr, 'show' | 'showMinimap' | 'visit'>;

let ready: Ar | undefined;
let loading: Promise<Ar> | undefined;

/** Retries until the chunk loads, because callers do not repeat queued calls. */
async function loadChunk(): Promise<typeof import('./BrowserAr')> {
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
  const chunk = await loadChunk();
  try {
    ready = new chunk.BrowserAr(safeEmit);
  } catch (error) {
    reportWarning('Failed to start the 3D view', error);
    const module = unavailableModule('This browser cannot show 3D. Please try another one.', safeEmit);
    ready = { ...module, show: () => () => {}, showMinimap: () => () => {}, async visit() {} };
  }
  return ready;
}

/** Runs synchronously once the chunk is loaded; earlier calls are queued in order. */
export function withAr<T>(callback: (ar: Ar) => T): T | Promise<T> {
  if (ready) return callback(ready);
  loading ??= load();
  return loading.then(callback);
}
