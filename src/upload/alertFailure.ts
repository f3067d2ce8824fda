import { alerts } from '#/platform/alerts';

export const FAILURE_MESSAGE = 'Something went wrong. Try Again.';

/** Reports a request that failed after its screen or tile has gone. */
export const alertFailure = (title: string): void => alerts.show(title, FAILURE_MESSAGE);
