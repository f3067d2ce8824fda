import { analytics } from '#/platform/vendors/analytics';

const MAX_REPORTS = 50;
const MAX_STACK_LENGTH = 600;

/** Reports unhandled rejections, up to a limit, so that a repeating failure cannot flood analytics. */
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
      // Rethrowing would cause another unhandled rejection.
    }
  };
}
