import { Journal } from '../../journal/Journal';
import { vendorCalls } from '../vendorCalls';
import type { Crash, CrashReport } from './types';

const logCall = vendorCalls.logger('Crash reports');

export const crash: Crash = {
  createReporter() {
    const breadcrumbs = new Journal<string>(20);
    return {
      report(error, beforeSend) {
        const report: CrashReport = { error, severity: 'warning' };
        beforeSend?.(report);
        logCall('report', report, breadcrumbs.entries());
      },
      breadcrumb: (text) => breadcrumbs.add(text),
    };
  },
  setUserId: (id) => logCall('user', id),
};
