import { Journal } from '../journal/Journal';
import type { Crash, CrashEntry, CrashReport } from './types';

const journal = new Journal<CrashEntry>(100);

// No outside service receives the reports yet: they stay on the device, where the debug overlay shows them.
export const crash: Crash = {
  createReporter: () => ({
    report(error, beforeSend) {
      const report: CrashReport = { error, severity: 'warning' };
      beforeSend?.(report);
      journal.add({ timestamp: Date.now(), report });
    },
    breadcrumb: (text) => journal.add({ timestamp: Date.now(), breadcrumb: text }),
  }),
  recent: () => journal.entries(),
};
