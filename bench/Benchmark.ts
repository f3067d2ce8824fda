/** A benchmark. Its baseline is the same raw work in plain JavaScript. */
export interface Benchmark {
  name: string;
  run(): Measurement | Promise<Measurement>;
}

/** Both times are measured in the same run. The baseline is optional. */
export interface Measurement {
  ms: number;
  baselineMs?: number;
  /** Extra information, for example a size. */
  note?: string;
}

/** The JIT compiles in the background, so short work needs warm-up time, not just rounds. */
const WARM_UP_MS = 50;

/** Returns the upper median, or 0 if there are no values. */
export const median = (values: readonly number[]): number =>
  [...values].sort((a, b) => a - b)[values.length >> 1] ?? 0;

/** Returns the median time of one call in milliseconds, after warm-up. */
export function time(work: () => unknown, rounds = 15): number {
  return timeInterleaved([work], rounds)[0] as number;
}

/** Like `time`, but interleaves several functions, so that machine load affects them equally. */
export function timeInterleaved(tasks: readonly (() => unknown)[], rounds = 15): number[] {
  const warmUntil = performance.now() + WARM_UP_MS;
  for (let round = 0; round < 3 || performance.now() < warmUntil; round++) {
    for (const work of tasks) work();
  }
  const times = tasks.map((): number[] => []);
  for (let round = 0; round < rounds; round++) {
    tasks.forEach((work, i) => {
      const start = performance.now();
      work();
      times[i]?.push(performance.now() - start);
    });
  }
  return times.map(median);
}

/** Like `time`, for async work. The first quarter of the rounds is warm-up. */
export async function timeAsync(work: () => Promise<unknown>, rounds = 40): Promise<number> {
  const times: number[] = [];
  for (let i = 0; i < rounds; i++) {
    const start = performance.now();
    await work();
    times.push(performance.now() - start);
  }
  return median(times.slice(rounds / 4));
}
