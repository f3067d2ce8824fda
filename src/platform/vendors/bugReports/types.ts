type InvocationEvent = 'none' | 'shake';

/** The in-app bug report form. */
export interface BugReports {
  /** Whether this build includes it. */
  isAvailable(): boolean;
  start(token: string, events: InvocationEvent[]): void;
  setWelcomeMessageMode(mode: 'disabled'): void;
  setReportTypes(types: 'bug'[]): void;
  setShakingThresholdForAndroid(threshold: number): void;
  setOptions(options: 'commentFieldRequired'[]): void;
  setInvocationEvents(events: InvocationEvent[]): void;
  setRepliesEnabled(enabled: boolean): void;
  setUserAttribute(key: string, value: string): void;
  /** Opens the form. */
  show(): void;
}
