import { vendorCalls } from '../vendorCalls';
import type { PerformanceMonitor } from './types';

const logCall = vendorCalls.logger('Performance');

export const performanceMonitor: PerformanceMonitor = {
  async startTrace(name) {
    const start = Date.now();
    logCall('start', name);
    return { stop: async () => logCall('stop', name, `${Date.now() - start} ms`) };
  },
};
