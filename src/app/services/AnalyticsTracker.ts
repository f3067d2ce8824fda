import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { withVeskContext } from './VeskContext';

/** Reports a screen view to the app's analytics on mount. */
export const AnalyticsTracker = withVeskContext(AnalyticsHelper);
