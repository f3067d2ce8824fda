let isDebugging = false;

/** While debugging, layer errors are thrown instead of logged. */
export function setDebug(value: boolean): void {
  isDebugging = value;
}

/** @public */
export function isDebug(): boolean {
  return isDebugging;
}

/** A log message, or an error handler. */
type Report = string | ((error: unknown) => void);

function reportFailure(report: Report, error: unknown): void {
  if (typeof report === 'string') console.error(`${report} - `, error);
  else report(error);
}

/** Runs layer code, so that an error in it does not crash the app. */
export function catchAllFirewall<T>(action: () => Promise<T>, report: Report): Promise<T | undefined>;
export function catchAllFirewall(action: () => void, report: Report): void;
export function catchAllFirewall(action: () => unknown, report: Report): unknown {
  let result: unknown;
  try {
    result = action();
  } catch (error) {
    if (isDebugging) throw error;
    reportFailure(report, error);
    return undefined;
  }
  if (!isThenable(result)) return undefined;
  return isDebugging
    ? result
    : Promise.resolve(result).catch((error: unknown) => reportFailure(report, error));
}

/** The engine's promises may not be instances of the global Promise. */
function isThenable(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as Partial<PromiseLike<unknown>> | null | undefined)?.then === 'function';
}
