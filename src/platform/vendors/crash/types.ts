export interface CrashReport {
  error: Error;
  severity: 'info' | 'warning' | 'error';
  metadata?: Record<string, unknown>;
}

export interface CrashReporter {
  /** `beforeSend` can modify the report. */
  report(error: Error, beforeSend?: (report: CrashReport) => void): void;
  /** What led to a later report. */
  breadcrumb(text: string): void;
}

export interface CrashOptions {
  apiKey: string;
  /** Whether the service reports unhandled rejections by itself. */
  autoDetectRejections: boolean;
}

export interface Crash {
  createReporter(options: CrashOptions): CrashReporter;
  /** Whom later reports come from. */
  setUserId(id: string): void;
}
