export interface CrashReport {
  error: Error;
  severity: 'info' | 'warning' | 'error';
  metadata?: Record<string, unknown>;
}

export interface CrashReporter {
  /** `beforeSend` can modify the report. */
  report(error: Error, beforeSend?: (report: CrashReport) => void): void;
  /** Records a breadcrumb for later reports. */
  breadcrumb(text: string): void;
}

interface CrashOptions {
  apiKey: string;
  /** Whether the service reports unhandled rejections by itself. */
  autoDetectRejections: boolean;
}

export interface Crash {
  createReporter(options: CrashOptions): CrashReporter;
  /** Sets the user id for later reports. */
  setUserId(id: string): void;
}
