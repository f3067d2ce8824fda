type EventFunction = (name: string, parameters?: Record<string, unknown>) => unknown;

/** Counts what users do in a layer, where the host has a way to. */
export class Analytics {
  constructor(private readonly eventFunction?: EventFunction) {}

  logEvent(name: string, parameters?: Record<string, unknown>): unknown {
    return this.eventFunction?.(name, parameters);
  }
}
