import { environment } from '#/platform/environment';
import { crash } from '#/platform/vendors/crash';
import type { CrashReporter } from '#/platform/vendors/crash/types';
import { inspect } from './inspect';
import { LoggingLevel } from './LoggingLevel';
import type { LogClient } from './types';

function bugsnagClientConstructor(): CrashReporter {
  const apiKey = environment.isDevelopment()
    ? process.env.EXPO_PUBLIC_CRASH_KEY_DEVELOPMENT
    : process.env.EXPO_PUBLIC_CRASH_KEY;
  return crash.createReporter({ apiKey: apiKey ?? '', autoDetectRejections: false });
}

/** Sends errors to the crash reporter, and earlier log messages as breadcrumbs. */
export class BugsnagLogClientInterface implements LogClient {
  private readonly reporter = bugsnagClientConstructor();

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    if (level >= LoggingLevel.ERROR) {
      const error = message instanceof Error ? message : new Error(inspect(message));
      this.reporter.report(error, (report) => {
        if (channel) report.metadata = { channel, metaData: extras };
        report.severity = 'error';
      });
    } else if (level >= LoggingLevel.INFO) {
      const parts = [message, ...extras].map(inspect);
      this.reporter.breadcrumb((channel ? [channel, ...parts] : parts).join(' - '));
    }
  }
}
