/*
 * Holds the player's progress and the screen flags, and tells listeners when they change. Points
 * and coins gather in the current inventory, a win adds them to the total, and `resetLevel`
 * prepares the current one again from that total. State is changed before an event goes out, so a
 * listener that reads `state()` sees the new values. Not every change emits.
 */
import { Emitter } from '#/platform/events/Emitter';
import {
  clonePlayerInventory,
  copyPlayerInventory,
  type Inventory,
  mergeProgress,
  type PlayerInventory,
  resetCurrentPlayerInventory,
} from '../service/inventory';
import { networkAPI } from '../service/networkAPI';

export const GameEvents = {
  SCORE_CHANGED: 'SCORE_CHANGED',
  LEVEL_CHANGED: 'LEVEL_CHANGED',
  UI_REFRESHED: 'UI_REFRESHED',
} as const;

export interface ScreenFlags {
  titleScreenShowing: boolean;
  howToPlayScreenShowing: boolean;
  winShowing: boolean;
  loseShowing: boolean;
}

export interface GameEventPayloads {
  SCORE_CHANGED: { gameScore: number; levelScore: number };
  /** The number of levels completed. */
  LEVEL_CHANGED: number;
  UI_REFRESHED: ScreenFlags;
}

export interface PlayState extends ScreenFlags {
  /** The score and coins of the level being played. */
  readonly currentInventory: PlayerInventory;
  /** The sum of all levels won. */
  readonly totalInventory: PlayerInventory;
}

/** Adds a won level to the player's progress, and sends that to the game service. @public */
export function accumulateTotalPlayerInventory(total: PlayerInventory, current: PlayerInventory): void {
  // With total 5 and current 3, the total becomes 6 and the current 4. Equal levels stay equal.
  total.maxLevel = Math.max(current.maxLevel, total.maxLevel) + 1;
  current.maxLevel++;
  // The index is the coin tier. The total may have no entry for it yet, which counts as 0.
  current.collected.forEach((count, tier) => {
    total.collected[tier] = (total.collected[tier] ?? 0) + count;
  });
  total.score += current.score;
  // Sends the whole new total, not just what this level added.
  networkAPI.updateInventory({ playerInventory: total });
}

/** The inventories and screen flags that the play runtime shares with the screens. */
export class PlayGameState {
  private readonly emitter = new Emitter<{ [E in keyof GameEventPayloads]: [GameEventPayloads[E]] }>();
  private readonly current: PlayState;

  constructor({ playerInventory }: Inventory) {
    // Both inventories are changed in place, so each needs its own clone: in a shared one, points
    // of an unfinished level would already count towards the total.
    this.current = {
      currentInventory: clonePlayerInventory(playerInventory),
      totalInventory: clonePlayerInventory(playerInventory),
      titleScreenShowing: true,
      howToPlayScreenShowing: false,
      winShowing: false,
      loseShowing: false,
    };
    // No listener can be registered yet, so the events of this call reach nobody.
    this.resetGame();
  }

  /**
   * Returns the live object, read-only by type alone, so a caller that keeps it sees later
   * changes.
   */
  state(): Readonly<PlayState> {
    return this.current;
  }

  on<E extends keyof GameEventPayloads>(event: E, listener: (payload: GameEventPayloads[E]) => void): void {
    this.emitter.on(event, listener);
  }

  remove<E extends keyof GameEventPayloads>(
    event: E,
    listener: (payload: GameEventPayloads[E]) => void,
  ): void {
    this.emitter.off(event, listener);
  }

  scores(): GameEventPayloads['SCORE_CHANGED'] {
    return { gameScore: this.current.totalInventory.score, levelScore: this.current.currentInventory.score };
  }

  screenFlags(): ScreenFlags {
    const { winShowing, loseShowing, titleScreenShowing, howToPlayScreenShowing } = this.current;
    return { winShowing, loseShowing, titleScreenShowing, howToPlayScreenShowing };
  }

  resetGame(): void {
    // Sets the flags directly, so no `UI_REFRESHED` is emitted. The how-to-play flag keeps its
    // value.
    Object.assign(this.current, { winShowing: false, loseShowing: false, titleScreenShowing: true });
    this.resetLevel();
  }

  /** Adds stored progress. The level being played stays as it is. */
  addProgress({ playerInventory }: Inventory): void {
    const { totalInventory } = this.current;
    // Copies the merged result into the existing object, so references to the total inventory stay
    // valid. A higher level is not announced until the next `resetLevel`.
    copyPlayerInventory(mergeProgress(playerInventory, totalInventory), totalInventory);
    this.emitScores();
  }

  /**
   * Call it once per win, as a second call would add the level again. It emits nothing itself.
   */
  levelWon(): void {
    accumulateTotalPlayerInventory(this.current.totalInventory, this.current.currentInventory);
  }

  resetLevel(): void {
    const { totalInventory, currentInventory } = this.current;
    resetCurrentPlayerInventory(totalInventory, currentInventory);
    this.emitter.emit(GameEvents.LEVEL_CHANGED, totalInventory.maxLevel);
    this.emitScores();
  }

  /**
   * Unlike `resetLevel` it does not emit `LEVEL_CHANGED`, because a loss completes no level.
   */
  levelLost(): void {
    resetCurrentPlayerInventory(this.current.totalInventory, this.current.currentInventory);
    this.emitScores();
  }

  addScore(points: number): void {
    this.current.currentInventory.score += points;
    this.emitScores();
  }

  collectCoin(tier: number): void {
    const { collected } = this.current.currentInventory;
    // Fills skipped tiers with 0 so that the array has no holes: [3] with tier 2 becomes [3, 0,
    // 0], then [3, 0, 1].
    while (collected.length <= tier) collected.push(0);
    collected[tier] = (collected[tier] ?? 0) + 1;
  }

  setWinShowing(showing: boolean): void {
    this.setFlag('winShowing', showing);
  }

  setLoseShowing(showing: boolean): void {
    this.setFlag('loseShowing', showing);
  }

  setTitleScreenShowing(showing: boolean): void {
    this.setFlag('titleScreenShowing', showing);
  }

  setHowToPlayScreenShowing(showing: boolean): void {
    this.setFlag('howToPlayScreenShowing', showing);
  }

  /** The how-to-play screen does not count: it only ever covers another one. */
  isUIShowing(): boolean {
    const { winShowing, loseShowing, titleScreenShowing } = this.current;
    return winShowing || loseShowing || titleScreenShowing;
  }

  /**
   * Emits even if the flag already had this value, with a fresh copy of the four flags.
   */
  private setFlag(flag: keyof ScreenFlags, showing: boolean): void {
    this.current[flag] = showing;
    this.emitter.emit(GameEvents.UI_REFRESHED, this.screenFlags());
  }

  private emitScores(): void {
    this.emitter.emit(GameEvents.SCORE_CHANGED, this.scores());
  }
}
