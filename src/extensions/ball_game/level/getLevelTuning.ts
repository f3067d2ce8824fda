/*
 * Maps a difficulty to the parameters for the slot layout and the rotation speeds, without any
 * randomness. The first five difficulties read a fixed table. From difficulty 5 on, eleven entries
 * repeat, and the number of completed cycles raises the slots, gaps, speed and merge chance.
 */
import { GameConstants } from '../GameConstants';

export interface LevelTuning {
  /** The number of layout slots. */
  stack: number;
  /** How many of them are gaps. */
  spaces: number;
  variableThickness: boolean;
  rotationSpeedFactor: number;
  coinsEverywhere: boolean;
  /**
   * May be negative, which turns merging off, since a draw in [0, 1) is then never below it.
   */
  mergeChance: number;
}

/** The slots and gaps of the first levels. */
const INTRO = [
  [4, 0],
  [5, 0],
  [6, 1],
  [7, 2],
  [8, 2],
] as const;

/**
 * A marker of its own, because an entry with `gaps: 0` still receives the extra gaps.
 */
const NO_GAPS = -1;

/** Later levels repeat this cycle, each time with more slots and faster surfaces. */
const CYCLE = [
  { stack: 0, gaps: NO_GAPS, merge: -1, speed: 1 },
  { stack: -1, gaps: NO_GAPS, merge: 0, speed: 1, variableThickness: true },
  { stack: 2, gaps: 2, merge: 0, speed: 0.9 },
  { stack: 5, gaps: 3, merge: -1, speed: 1, coinsEverywhere: true },
  { stack: 0, gaps: NO_GAPS, merge: 0.2, speed: 0.9 },
  { stack: 2, gaps: 0, merge: -1, speed: 0.9, variableThickness: true },
  { stack: 4, gaps: 2, merge: 0, speed: 1, variableThickness: true },
  { stack: 6, gaps: 3, merge: 0, speed: 1, coinsEverywhere: true },
  { stack: 4, gaps: 5, merge: 0.2, speed: 1.2 },
  { stack: 7, gaps: 7, merge: 0.2, speed: 1 },
  { stack: 5, gaps: 7, merge: 0, speed: 1, variableThickness: true },
];

export function getLevelTuning(difficultyLevel: number): LevelTuning {
  const difficulty = Math.floor(difficultyLevel);
  const intro = INTRO[difficulty];
  if (intro) {
    const [stack, spaces] = intro;
    return {
      stack,
      spaces,
      variableThickness: false,
      rotationSpeedFactor: 0.8,
      coinsEverywhere: false,
      mergeChance: 0,
    };
  }
  // Difficulty 16 gives (16 - 5) / 11 = 1, so it starts the second cycle at the first entry, with
  // a bonus of 2 and floor(2.4) + 2 = 4 extra gaps.
  const cycle = Math.floor((difficulty - INTRO.length) / CYCLE.length);
  const entry = CYCLE[(difficulty - INTRO.length) % CYCLE.length] as (typeof CYCLE)[number];
  const bonus = cycle > 0 ? 2 : 0;
  const extraGaps = Math.floor(2 + 0.4 * cycle) + bonus;
  const stack = GameConstants.LEVEL_CONFIG_BASE_STACKS + 2 * cycle + bonus + entry.stack;
  const hasGaps = entry.gaps !== NO_GAPS;
  // An entry without gaps gives up as many slots as it would have had extra gaps. The speed cap of
  // 2 applies before the entry's own factor, so 1.2 can still lead to 2.4.
  return {
    stack: hasGaps ? stack : stack - extraGaps,
    spaces: hasGaps ? extraGaps + entry.gaps : 0,
    variableThickness: entry.variableThickness ?? false,
    rotationSpeedFactor: Math.min(2, 0.75 + 0.1 * cycle) * entry.speed,
    coinsEverywhere: entry.coinsEverywhere ?? false,
    mergeChance: entry.merge + Math.min(0.15, 0.04 * cycle),
  };
}
