/** Debounce delay for panel presses. A double tap within it fires once. */
export const UI_DEBOUNCE_TIME_MS = 20;

const PRESS_WAIT_MS = 60;

export const asyncSetTimeout = (time_ms: number): Promise<void> =>
  new Promise((resolve) => setTimeout(resolve, time_ms));

/** Resolves after a pending debounced press has fired. */
export const waitForUIPressDebounce = (): Promise<void> => asyncSetTimeout(PRESS_WAIT_MS);
