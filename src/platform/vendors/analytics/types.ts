type EventParameters = Record<string, unknown>;

/** Analytics event tracking. */
export interface Analytics {
  logEvent(name: string, parameters?: EventParameters): Promise<void>;
  setCurrentScreen(name: string, screenClass?: string): Promise<void>;
  setUserId(id: string): Promise<void>;
  setUserProperty(name: string, value: string): Promise<void>;
}
