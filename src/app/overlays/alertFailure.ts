import { alerts } from '#/platform/alerts';

export const FAILURE_MESSAGE = 'Something went wrong. Try Again.';

/** Reports a request that failed after its screen or tile has gone, and offers to send it again. */
export const alertFailure = (title: string, retry?: () => void): void =>
  alerts.show(
    title,
    FAILURE_MESSAGE,
    retry && [
      { text: 'Cancel', style: 'cancel' },
      { text: 'RETRY', onPress: retry },
    ],
  );
