import type { BugReports } from './types';

const nothing = () => {};

// Stub: no build includes the bug report form yet.
export const bugReports: BugReports = {
  isAvailable: () => false,
  start: nothing,
  setWelcomeMessageMode: nothing,
  setReportTypes: nothing,
  setShakingThresholdForAndroid: nothing,
  setOptions: nothing,
  setInvocationEvents: nothing,
  setRepliesEnabled: nothing,
  setUserAttribute: nothing,
  show: nothing,
};
