import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { withVeskContext } from './VeskContext';

/** Tells the app's analytics once that something is shown. */
export const AnalyticsTracker = withVeskContext(AnalyticsHelper);
