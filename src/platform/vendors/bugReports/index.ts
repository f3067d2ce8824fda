import type { BugReports } from './types';

const noop = () => {};

// Stub: no build includes the bug report form yet.
export const bugReports: BugReports = {
  isAvailable: () => false,
  start: noop,
  setWelcomeMessageMode: noop,
  setReportTypes: noop,
  setShakingThresholdForAndroid: noop,
  setOptions: noop,
  setInvocationEvents: noop,
  setRepliesEnabled: noop,
  setUserAttribute: noop,
  show: noop,
};
