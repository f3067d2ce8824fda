import type { LevelSceneDefinition } from '../edit/editAPI';
import type { EntityCache } from '../level/EntityCache';

/** The part of the play runtime that the screens and the levels use. */
export interface PlayAPI {
  beginGame(): void;
  addScore(points: number): void;
  /** Starts the player's current level again, without the title screen. */
  resetGame(): void;
  setHowToPlayShowing(showing: boolean): void;
  getLevelSceneDefinition(): LevelSceneDefinition;
  collectCoin(tier: number): void;
  shareToDiscord(): void;
  readonly entityCache: EntityCache;
}
