export interface Trace {
  stop(): Promise<void>;
}

/** Measures how the app runs while something is shown. */
export interface PerformanceMonitor {
  /** Resolves once the trace has started. */
  startTrace(name: string): Promise<Trace>;
}
