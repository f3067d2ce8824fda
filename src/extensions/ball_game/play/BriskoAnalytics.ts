/*
 * Sends named events to the analytics service, each with the player's Discord IDs. Wins and losses
 * also carry the counters of `levelData`, which is public so that other code can feed it during
 * play.
 */
import type { Analytics } from '#/runtime';
import { GameConstants } from '../GameConstants';
import { BriskoLevelAnalyticsData } from './BriskoLevelAnalyticsData';
import type { PlayGameState } from './PlayGameState';

/** Reports a player's progress. */
export class BriskoAnalytics {
  readonly levelData: BriskoLevelAnalyticsData;

  constructor(
    private readonly analytics: Analytics,
    playState: PlayGameState,
    private readonly profile: { discordChannelID: string | null; discordUserID: string | null },
  ) {
    this.levelData = new BriskoLevelAnalyticsData(playState);
  }

  logGameStarted(): void {
    this.log('brisko_game_started');
  }

  logLevelWon(): void {
    // The payload is built before `log` decides whether to send it, so its effect on the counters
    // happens either way.
    this.log('brisko_level_won', this.levelData.getLevelPayload());
  }

  logLevelLost(): void {
    this.log('brisko_level_lost', this.levelData.getLevelPayload());
  }

  logLevelRestarted(): void {
    this.log('brisko_level_restarted');
  }

  logShareToDiscord(): void {
    this.log('brisko_share_discord');
  }

  private log(name: string, payload?: object): void {
    if (!GameConstants.ALLOW_AUTO_SKIP_LEVEL) this.analytics.logEvent(name, { ...this.profile, ...payload });
  }
}
