import { Journal } from '#/platform/journal/Journal';

export interface GlobalLogEntry {
  items: unknown[];
  timestamp: number;
}

const journal = new Journal<GlobalLogEntry>(200);

/** The last 200 entries of the debug screen. */
export const GlobalLogger = {
  addLog(items: unknown[]): void {
    journal.add({ items, timestamp: Date.now() });
  },
  getLogs: (): GlobalLogEntry[] => journal.entries(),
};
