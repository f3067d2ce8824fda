import { Journal } from '../journal/Journal';
import type { Analytics, AnalyticsEvent } from './types';

const journal = new Journal<AnalyticsEvent>(200);

// No outside service counts the events yet: they stay on the device, where the debug overlay shows them.
export const analytics: Analytics = {
  async logEvent(name, parameters) {
    journal.add({ timestamp: Date.now(), name, parameters });
  },
  recent: () => journal.entries(),
};
