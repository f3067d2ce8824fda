export type EventParameters = Record<string, unknown>;

export interface AnalyticsEvent {
  timestamp: number;
  name: string;
  parameters?: EventParameters;
}

/** What people do in the app, counted. */
export interface Analytics {
  logEvent(name: string, parameters?: EventParameters): Promise<void>;
  /** The latest events of this run, oldest first. */
  recent(): AnalyticsEvent[];
}
