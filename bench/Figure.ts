/** One thing that is measured, beside the least that it could cost: the same raw work in plain JavaScript. */
export interface Figure {
  name: string;
  run(): Cost | Promise<Cost>;
}

/** Both were measured in the same run. Without a floor the figure stands for itself. */
export interface Cost {
  ms: number;
  floorMs?: number;
  /** What else is worth knowing, for example a size. */
  note?: string;
}

/** The time of one call in milliseconds: the middle of several rounds, after the code has warmed up. */
export function time(work: () => void, rounds = 15): number {
  for (let i = 0; i < 3; i += 1) work();
  const times = Array.from({ length: rounds }, () => {
    const start = performance.now();
    work();
    return performance.now() - start;
  });
  return times.sort((a, b) => a - b)[rounds >> 1] as number;
}
