import { outsideCalls } from '../outsideCalls';
import type { PerformanceMonitor } from './types';

const note = outsideCalls.of('Performance');

export const performanceMonitor: PerformanceMonitor = {
  async startTrace(name) {
    const start = Date.now();
    note('start', name);
    return { stop: async () => note('stop', name, `${Date.now() - start} ms`) };
  },
};
