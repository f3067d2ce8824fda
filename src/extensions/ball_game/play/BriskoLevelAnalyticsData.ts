/*
 * Collects counters during a level and turns them into the payload of its final event. The
 * expected order is `reset`, then a launch followed by failed attempts or a stick for each flight,
 * and `getLevelPayload` at the end. Times and the number of coins come from the current level, so
 * one must exist by then, while scores come from the play state.
 */
import { CoinComponent, type PhysicsComponent } from '../components';
import { getCurrentLevel } from '../gameGlobals';
import type { LevelAnalytics } from '../level/GameLevel';
import type { PlayerInventory } from '../service/inventory';
import type { PlayGameState } from './PlayGameState';

const QUICK_STICK_SECONDS = 0.2;

const now = () => getCurrentLevel().scene.time();
const countCoins = ({ collected }: PlayerInventory) => collected.reduce((sum, count) => sum + count, 0);

/** Counts how the player does on a level. Times are scene times in seconds. */
export class BriskoLevelAnalyticsData implements LevelAnalytics {
  /** The only counter that carries over from level to level. */
  private playtimeLaunched = 0;
  private launchTime = 0;
  private levelStartTime = 0;
  private coinCount = 0;
  private sticks = { attempts: 0, failures: 0, upward: 0, quick: 0 };

  constructor(private readonly playState: PlayGameState) {}

  reset(): void {
    this.levelStartTime = now();
    // The base for the collected share, so the level's coins must exist before this runs.
    this.coinCount = getCurrentLevel().scene.componentCount(CoinComponent);
    this.launchTime = 0;
    this.sticks = { attempts: 0, failures: 0, upward: 0, quick: 0 };
  }

  ballLaunched(): void {
    this.launchTime = now();
  }

  /**
   * A failure leaves the launch time alone, because the flight goes on.
   */
  ballStickFailed(): void {
    this.sticks.attempts++;
    this.sticks.failures++;
  }

  ballStuck(physics: PhysicsComponent): void {
    const flightTime = now() - this.launchTime;
    this.playtimeLaunched += flightTime;
    // A positive velocity means that the ball was still rising when it stuck.
    if (physics.state().velocity > 0) this.sticks.upward++;
    if (flightTime < QUICK_STICK_SECONDS) this.sticks.quick++;
    this.sticks.attempts++;
  }

  /** Call it once, when the level ends: it adds the flight in progress. The percentages are fractions of 1. */
  getLevelPayload() {
    const level = getCurrentLevel();
    // `ballStuck` adds only finished flights, so a ball still in the air has to be added here.
    if (level.ballHasPhysics()) this.playtimeLaunched += now() - this.launchTime;
    const { currentInventory, totalInventory } = this.playState.state();
    const { attempts, failures, upward, quick } = this.sticks;
    // Three sticks and one failure make four attempts and a failure share of 0.25. Without
    // attempts the share is 0 instead of NaN, whereas a level without coins counts as fully
    // collected.
    const shareOfAttempts = (count: number) => (attempts ? count / attempts : 0);
    const levelCoinsCollected = countCoins(currentInventory);
    return {
      level: level.levelIndex,
      levelScore: currentInventory.score,
      totalScore: totalInventory.score,
      playtime: now() - this.levelStartTime,
      playtimeLaunched: this.playtimeLaunched,
      levelCoinsCollected,
      levelCoinsCollectedPercent: this.coinCount ? levelCoinsCollected / this.coinCount : 1,
      totalCoinsCollected: countCoins(totalInventory),
      upwardsStickPercent: shareOfAttempts(upward),
      quickStickPercent: shareOfAttempts(quick),
      stickFailurePercent: shareOfAttempts(failures),
    };
  }
}
