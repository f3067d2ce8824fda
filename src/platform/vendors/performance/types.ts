interface Trace {
  stop(): Promise<void>;
}

/** Performance tracing. */
export interface PerformanceMonitor {
  /** Resolves once the trace has started. */
  startTrace(name: string): Promise<Trace>;
}
