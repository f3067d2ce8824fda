export type EventParameters = Record<string, unknown>;

/** What users do in the app, counted. */
export interface Analytics {
  logEvent(name: string, parameters?: EventParameters): Promise<void>;
  setCurrentScreen(name: string, screenClass?: string): Promise<void>;
  setUserId(id: string): Promise<void>;
  setUserProperty(name: string, value: string): Promise<void>;
}
