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

/** The engine compiles beside the program, so a short piece of work needs time, not just rounds. */
const WARM_UP_MS = 50;

/** The time of one call in milliseconds: the middle of several rounds, after the code has warmed up. */
export function time(work: () => unknown, rounds = 15): number {
  return timeInTurn([work], rounds)[0] as number;
}

/** The same for several, which take turns: what else the machine is busy with then slows all of them alike. */
export function timeInTurn(works: readonly (() => unknown)[], rounds = 15): number[] {
  const warmUntil = performance.now() + WARM_UP_MS;
  for (let round = 0; round < 3 || performance.now() < warmUntil; round++) {
    for (const work of works) work();
  }
  const times = works.map((): number[] => []);
  for (let round = 0; round < rounds; round++) {
    works.forEach((work, i) => {
      const start = performance.now();
      work();
      times[i]?.push(performance.now() - start);
    });
  }
  return times.map((each) => each.sort((a, b) => a - b)[rounds >> 1] as number);
}

/** The same for work that ends later. The first quarter of the rounds warms the code up. */
export async function timeAsync(work: () => Promise<unknown>, rounds = 40): Promise<number> {
  const times: number[] = [];
  for (let i = 0; i < rounds; i++) {
    const start = performance.now();
    await work();
    times.push(performance.now() - start);
  }
  const warm = times.slice(rounds / 4).sort((a, b) => a - b);
  return warm[warm.length >> 1] as number;
}
