import { Journal } from '../../journal/Journal';
import { outsideCalls } from '../outsideCalls';
import type { Crash, CrashReport } from './types';

const note = outsideCalls.of('Crash reports');

export const crash: Crash = {
  createReporter() {
    const breadcrumbs = new Journal<string>(20);
    return {
      report(error, beforeSend) {
        const report: CrashReport = { error, severity: 'warning' };
        beforeSend?.(report);
        note('report', report, breadcrumbs.entries());
      },
      breadcrumb: (text) => breadcrumbs.add(text),
    };
  },
  setUserId: (id) => note('user', id),
};
