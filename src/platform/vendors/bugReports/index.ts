import type { BugReports } from './types';

const nothing = () => {};

// No build has the form yet.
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
