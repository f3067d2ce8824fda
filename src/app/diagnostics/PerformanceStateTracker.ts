import { OxlView } from '#/platform/ar';
import { getLogger } from '#/runtime/logging/getLogger';
import { Tracker } from './Tracker';

const logger = getLogger('PerformanceStateTracker');

class MemoryTracker extends Tracker<{ bytesUsed: number; totalBytes: number }> {
  constructor() {
    super({ bytesUsed: 0, totalBytes: 0 });
    OxlView.onMemoryUsageUpdate(({ bytesUsed, totalBytes }) => this.setState({ bytesUsed, totalBytes }));
  }

  simulateMemoryWarning(): void {
    OxlView.simulateMemoryWarning();
    logger.debug('Simulating memory warning...');
    this.emitter.emit('UPDATE');
  }

  clearViewCaches(): void {
    logger.debug('Clearing view caches...');
    OxlView.clearViewCaches();
    this.emitter.emit('UPDATE');
  }
}

/** How much memory the native side uses. */
export const PerformanceStateTracker = new MemoryTracker();
