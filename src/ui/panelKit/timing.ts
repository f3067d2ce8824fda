/** Presses of a panel act once after this pause, so that a double tap within it counts once. */
export const UI_DEBOUNCE_TIME_MS = 20;

const PRESS_WAIT_MS = 60;

export const asyncSetTimeout = (time_ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, time_ms));

/** Until a press that was just made has had its effect. */
export const waitForUIPressDebounce = (): Promise<void> => asyncSetTimeout(PRESS_WAIT_MS);
