/** The analytics interface that screens, containers and layers use. */
export interface Analytics {
  /** Never fails. */
  logEvent(name: string, parameters?: unknown, metrics?: Record<string, number>): void;
  setCurrentScreen(name: string, screenClass?: string): void;
  setUserId(id: string): void;
  setUserProperty(name: string, value: string): void;
}
