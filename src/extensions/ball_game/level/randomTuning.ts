import { clamp } from '#/runtime';
import type { GameLevel } from './GameLevel';
import type { Random } from './random';

interface TuningEntry {
  min: number;
  max: number;
  /** Below this difficulty the value is `min`. */
  introducedOnLevel?: number;
  /** Always draw uniformly, instead of one time in five. */
  linear?: boolean;
  /** Rounds the value down to a multiple of this. */
  step?: number;
  canBeLinearAfterLv?: number;
  neverLinear?: boolean;
}

type Level = Pick<GameLevel, 'difficultyLevel' | 'random'>;

const LEVELS_TO_FULL_SKEW = 20;
const collectableStripSpawnChance: TuningEntry = { min: 0.4, max: 0.8, neverLinear: true };

export const randomTuning = {
  getCollectableStripSpawnChance: (level: Level): number => drawTuning(collectableStripSpawnChance, level),
};

/** Draws a value that tends from `min` towards `max` as the difficulty grows. */
function drawTuning(entry: TuningEntry, { difficultyLevel, random }: Level): number {
  const { min, max, introducedOnLevel = 0, linear, step = 0, canBeLinearAfterLv = 0, neverLinear } = entry;
  if (difficultyLevel < introducedOnLevel) return min;
  const noise = random();
  let fraction: number;
  if (difficultyLevel >= canBeLinearAfterLv && !neverLinear && (noise < 0.2 || linear)) {
    fraction = random();
  } else {
    const progress = difficultyLevel - introducedOnLevel + (noise < 0.4 ? (random() - 0.5) * 3 : 0);
    const skew = 2 - 1.3 * clamp(progress / LEVELS_TO_FULL_SKEW, 0, 1);
    fraction = drawBell(random) ** skew;
  }
  const value = min + (max - min) * fraction;
  return step > 0 ? Math.floor(value / step) * step : value;
}

/** Draws from a normal distribution around 0.5 that is cut off at 0 and 1 (Box-Muller). */
function drawBell(random: Random): number {
  const nonZero = (): number => random() || nonZero();
  const value = (Math.sqrt(-2 * Math.log(nonZero())) * Math.cos(2 * Math.PI * nonZero())) / 10 + 0.5;
  return value >= 0 && value <= 1 ? value : drawBell(random);
}
