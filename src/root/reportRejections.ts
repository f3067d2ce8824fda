import { analytics } from '#/platform/vendors/analytics';

const MAX_REPORTS = 50;
const MAX_STACK_LENGTH = 600;

/** Counts failures that nobody has handled. One that repeats without end must not send events without end. */
export function createRejectionReporter(): (reason: unknown) => Promise<void> {
  let reported = 0;
  return async (reason) => {
    if (reported >= MAX_REPORTS) return;
    reported++;
    try {
      const { name, message = String(reason), stack } = (reason ?? {}) as Partial<Error>;
      await analytics.logEvent('rejected_promise', {
        name,
        message,
        stack: stack ? stack.slice(0, MAX_STACK_LENGTH) : 'stack information not available',
      });
    } catch {
      // Reported, it would come back here as the next one.
    }
  };
}
