/** Wraps an async function so that at most `limit` calls run at once. The others wait in order. */
export function limitConcurrency<A extends unknown[], T>(
  limit: number,
  run: (...args: A) => Promise<T>,
): (...args: A) => Promise<T> {
  let free = limit;
  const waiting: Array<() => void> = [];
  return async (...args) => {
    if (free > 0) free--;
    else await new Promise<void>((resolve) => waiting.push(resolve));
    try {
      return await run(...args);
    } finally {
      const next = waiting.shift();
      if (next) next();
      else free++;
    }
  };
}
