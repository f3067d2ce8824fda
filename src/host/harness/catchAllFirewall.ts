let isDebugging = false;

/** While debugging, the failures of layers reach the developer instead of the log. */
export function setDebug(value: boolean): void {
  isDebugging = value;
}

export function isDebug(): boolean {
  return isDebugging;
}

/** What to say of a failure, or what to do with it. */
type Report = string | ((error: unknown) => void);

function tell(report: Report, error: unknown): void {
  if (typeof report === 'string') console.error(`${report} - `, error);
  else report(error);
}

/** Runs what a layer may make fail, so that a failing layer does not take the app down. */
export function catchAllFirewall<T>(action: () => Promise<T>, report: Report): Promise<T | undefined>;
export function catchAllFirewall(action: () => void, report: Report): void;
export function catchAllFirewall(action: () => unknown, report: Report): unknown {
  let result: unknown;
  try {
    result = action();
  } catch (error) {
    if (isDebugging) throw error;
    tell(report, error);
    return undefined;
  }
  if (!isThenable(result)) return undefined;
  return isDebugging ? result : Promise.resolve(result).catch((error: unknown) => tell(report, error));
}

/** The engine's own promises need not be those of the global class. */
function isThenable(value: unknown): value is PromiseLike<unknown> {
  return typeof (value as Partial<PromiseLike<unknown>> | null | undefined)?.then === 'function';
}
