type EventFunction = (name: string, parameters?: Record<string, unknown>) => unknown;

/** Tracks user actions in a layer, if the host supports it. */
export class Analytics {
  constructor(private readonly eventFunction?: EventFunction) {}

  logEvent(name: string, parameters?: Record<string, unknown>): unknown {
    return this.eventFunction?.(name, parameters);
  }
}
