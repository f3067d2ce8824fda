export interface PlayerInventory {
  /** The number of levels completed. */
  maxLevel: number;
  score: number;
  /** The number of coins of each tier. */
  collected: number[];
}

export interface Inventory {
  playerInventory: PlayerInventory;
}

export const defaultInventory: Inventory = {
  playerInventory: { maxLevel: 0, score: 0, collected: [0, 0, 0, 0, 0] },
};

/** Fills the top-level fields that are missing or null in `target`, in place. @public */
export function mergeObjects(target: Record<string, unknown>, defaults: object): void {
  for (const [key, value] of Object.entries(defaults)) target[key] ??= value;
}

/** Validates a received inventory: the service stores whatever it was sent. */
export function readPlayerInventory(data: Record<string, unknown>): PlayerInventory {
  mergeObjects(data, defaultInventory.playerInventory);
  const amount = (value: unknown) => (Number.isFinite(value) ? Math.max(0, value as number) : 0);
  const count = (value: unknown) => Math.floor(amount(value));
  const collected = Array.isArray(data.collected)
    ? data.collected
    : defaultInventory.playerInventory.collected;
  return { maxLevel: count(data.maxLevel), score: amount(data.score), collected: collected.map(count) };
}

/** @public */
export function copyPlayerInventory(
  source: PlayerInventory,
  target: Partial<PlayerInventory>,
): PlayerInventory {
  const { maxLevel, score, collected } = source;
  return Object.assign(target, { maxLevel, score, collected: [...collected] });
}

/** Returns the greater of each value. Progress never shrinks. */
export const mergeProgress = (a: PlayerInventory, b: PlayerInventory): PlayerInventory => ({
  maxLevel: Math.max(a.maxLevel, b.maxLevel),
  score: Math.max(a.score, b.score),
  collected: Array.from({ length: Math.max(a.collected.length, b.collected.length) }, (_, tier) =>
    Math.max(a.collected[tier] ?? 0, b.collected[tier] ?? 0),
  ),
});

export function clonePlayerInventory(source: PlayerInventory): PlayerInventory {
  return copyPlayerInventory(source, {});
}

export function resetCurrentPlayerInventory(total: PlayerInventory, current: PlayerInventory): void {
  current.maxLevel = total.maxLevel;
  current.score = 0;
  current.collected.fill(0);
}
