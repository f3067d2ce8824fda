import { HttpError } from '../errors/HttpError';
import { OxlError } from '../errors/OxlError';
import { Time } from './Time';

export interface InfoLogger {
  info(text: string): void;
}

export function psleep<T>(milliseconds: number, value?: T): Promise<T | undefined> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds, value));
}

/** The error of a promise as a value, or null. Never fails. */
export async function perror(promise: Promise<unknown>): Promise<unknown> {
  try {
    await promise;
    return null;
  } catch (error) {
    return error;
  }
}

export async function pvoid(promise: Promise<unknown>): Promise<void> {
  await promise;
}

export async function pjoin(promises: Iterable<Promise<unknown>>): Promise<void> {
  await Promise.all(promises);
}

/** Calls a function, converting synchronous throws to rejections. */
export async function monitor<T>(run: () => T | Promise<T>): Promise<T> {
  return run();
}

/** Works through the items in their order, at most `concurrency` of them at a time. */
export async function promisePoolIter<T>(
  items: readonly T[],
  concurrency: number,
  run: (item: T) => Promise<unknown>,
): Promise<void> {
  const rest = items.values();
  const work = async () => {
    for (const item of rest) await run(item);
  };
  await Promise.all(Array.from({ length: concurrency }, work));
}

/** Polls until the predicate is true, with no timeout. */
export async function pwaitFor(
  predicate: () => boolean | Promise<boolean>,
  intervalMs: number,
): Promise<void> {
  while (!(await predicate())) await psleep(intervalMs);
}

/** Polls at most `attempts` times, then rejects with the message. */
export async function pollUntil<T>(
  predicate: () => boolean,
  message: string,
  intervalMs: number,
  attempts: number,
  value?: T,
): Promise<T | undefined> {
  for (let left = attempts; !predicate(); left--) {
    if (left <= 1) throw new OxlError(message);
    await psleep(intervalMs);
  }
  return value;
}

/** Retries up to `maxRetries` times with backoff. Rejects with the last error. */
export async function retryWithBackoff<T>(
  firstPause: Time,
  longestPause: Time,
  maxRetries: number,
  factor: number,
  attempt: () => T | Promise<T>,
  shouldRetry: (error: unknown) => boolean,
  logger?: InfoLogger,
  jitter?: boolean,
): Promise<T> {
  let pause = firstPause;
  for (let failures = 1; ; failures++) {
    try {
      return await attempt();
    } catch (error) {
      if (!shouldRetry(error) || !(failures <= maxRetries)) throw error;
      const wait = jitter ? Time.Milliseconds(Math.floor(Math.random() * pause.milliseconds())) : pause;
      const reason = error instanceof Error ? error.message : error;
      logger?.info(`Waiting ${wait.seconds()} seconds before next try retries=${failures} error=${reason}`);
      await psleep(wait.milliseconds());
    }
    pause = pause.multiply(factor);
    if (pause.gte(longestPause)) pause = longestPause;
  }
}

export function retryHttpWrapper<T>(attempt: () => Promise<T>, logger: InfoLogger = console): Promise<T> {
  const isHttpError = (error: unknown) => error instanceof HttpError;
  return retryWithBackoff(Time.Seconds(1), Time.Seconds(10), 3, 2, attempt, isHttpError, logger);
}

/** Creates a value on first use and caches it. If none is produced, the next use retries. */
export function lazy<T>(make: () => T): () => T {
  let made: T | undefined;
  return () => {
    made ??= make();
    return made;
  };
}

type Callback<T> = (error: unknown, result: T) => void;

export function promisify<Args extends unknown[], T>(run: (...args: [...Args, Callback<T>]) => void) {
  return (...args: Args) =>
    new Promise<T>((resolve, reject) => {
      run(...args, (error, result) => (error ? reject(error) : resolve(result)));
    });
}
