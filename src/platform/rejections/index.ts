import type { Rejections } from './types';

interface TrackingOptions {
  allRejections: boolean;
  onUnhandled(id: number, reason: unknown): void;
}

interface ScriptEngine {
  enablePromiseRejectionTracker?(options: TrackingOptions): void;
}

const engine = (globalThis as { HermesInternal?: ScriptEngine }).HermesInternal;

export const rejections: Rejections = {
  onUnhandled(listener) {
    engine?.enablePromiseRejectionTracker?.({
      allRejections: true,
      onUnhandled: (_, reason) => listener(reason),
    });
  },
};
