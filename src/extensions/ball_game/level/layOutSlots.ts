import { clamp } from '#/runtime';
import { GameConstants } from '../GameConstants';
import type { LevelTuning } from './getLevelTuning';
import { type Random, randomInt } from './random';

/** A surface or a gap with its margins, as shares of the level height. */
export interface Slot {
  top: number;
  bottom: number;
  thickness: number;
  justSpacing: boolean;
}

const {
  LEVEL_CONFIG_SURFACE_MIN_SPACING: SPACING,
  LEVEL_CONFIG_SURFACE_THICKNESS_MIN: MIN_THICKNESS,
  LEVEL_CONFIG_SURFACE_THICKNESS_MAX: MAX_THICKNESS,
} = GameConstants;

/** How high a full launch takes the ball, as a share of the level height. */
const REACH =
  (GameConstants.BALL_LAUNCH_FLAT_AMOUNT + GameConstants.BALL_LAUNCH_FACTOR) ** 2 /
  (-2 * GameConstants.GRAVITY);
const MAX_DRAWS = 20;

export const slotHeight = ({ top, bottom, thickness }: Slot): number => top + bottom + thickness;

/** Returns a level's slots from the bottom up. The lowest and the highest are always surfaces. */
export function layOutSlots(tuning: LevelTuning, random: Random): Slot[] {
  let slots = drawSlots(tuning, random);
  for (let draws = 1; draws < MAX_DRAWS && !canBeClimbed(slots); draws++) slots = drawSlots(tuning, random);
  return slots;
}

/** Whether a launch from the middle of each surface reaches the next one. */
function canBeClimbed(slots: readonly Slot[]): boolean {
  let height = 0;
  let highest = REACH;
  for (const slot of slots) {
    const lowerEdge = height + slot.bottom;
    if (!slot.justSpacing) {
      if (lowerEdge > highest) return false;
      highest = lowerEdge + slot.thickness / 2 + REACH;
    }
    height += slotHeight(slot);
  }
  return true;
}

function drawSlots(tuning: LevelTuning, random: Random): Slot[] {
  const length = Math.min(tuning.stack, Math.round(1 / MIN_THICKNESS));
  const thickness = clamp(1 / length - SPACING, MIN_THICKNESS, MAX_THICKNESS);
  const slots = Array.from({ length }, () => ({
    top: SPACING / 2,
    bottom: SPACING / 2,
    thickness,
    justSpacing: false,
  }));
  makeGaps(slots, tuning.spaces, random);
  if (tuning.variableThickness) varyThickness(slots, random);
  capGaps(slots);
  merge(slots, tuning.mergeChance, random);
  return slots;
}

function makeGaps(slots: Slot[], count: number, random: Random): void {
  // The highest slot stays a surface: a level with only its starting surface would win itself.
  const candidates = slots.slice(1, -1);
  for (let i = 0; i < count && candidates.length > 0; i++) {
    const [gap] = candidates.splice(randomInt(random, 0, candidates.length), 1) as [Slot];
    gap.justSpacing = true;
  }
}

function varyThickness(slots: Slot[], random: Random): void {
  for (let i = 2; i < slots.length; i++) {
    const slot = slots[i] as Slot;
    if (slot.justSpacing) continue;
    const up = random() * GameConstants.LEVEL_CONFIG_MAX_PUSH_UP * slot.thickness;
    const down = random() * GameConstants.LEVEL_CONFIG_MAX_PUSH_DOWN * slot.thickness;
    slot.thickness -= up + down;
    slots.splice(i - 1, 0, { top: 0, bottom: 0, thickness: up, justSpacing: true });
    i++;
  }
}

/** Keeps surfaces within the ball's reach: the excess of a run of gaps moves above the surface that ends it. */
function capGaps(slots: Slot[]): void {
  let gap = 0;
  for (let i = 1; i < slots.length; i++) {
    const slot = slots[i] as Slot;
    gap += slot.bottom;
    if (slot.justSpacing) {
      gap += slot.thickness;
    } else {
      for (let j = i - 1; j > 1 && gap > GameConstants.LEVEL_CONFIG_MAX_SPACING_PERCENT; j--) {
        const below = slots[j] as Slot;
        if (!below.justSpacing) break;
        gap -= slotHeight(below);
        slot.top += slotHeight(below);
        Object.assign(below, { top: 0, bottom: 0, thickness: 0 });
      }
      gap = 0;
    }
    gap += slot.top;
  }
}

/** Lets some surfaces absorb the slot below them. */
function merge(slots: Slot[], chance: number, random: Random): void {
  for (let i = 2; i < slots.length; i++) {
    const slot = slots[i] as Slot;
    if (slot.justSpacing || random() >= chance) continue;
    i--;
    const [below] = slots.splice(i, 1) as [Slot];
    const excess = Math.max(0, slot.thickness + below.thickness - MAX_THICKNESS);
    slot.top += below.top + excess / 2;
    slot.bottom += below.bottom + excess / 2;
    slot.thickness += below.thickness - excess;
  }
}
