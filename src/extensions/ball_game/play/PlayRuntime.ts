import { ListenerManager, type Subscribable } from '#/editor/gestures/ListenerManager';
import { clamp, LifecycleInputs, type LifecyclePayload, type Scene, type ViewUtils } from '#/runtime';
import { asyncSetTimeout } from '#/ui/panelKit/timing';
import { didLose, didWin, win } from '../ball/endOfLevel';
import { updateCameraControls } from '../ball/updateCameraControls';
import type { EditAPI } from '../edit/editAPI';
import { hasLevel } from '../gameGlobals';
import { EntityCache } from '../level/EntityCache';
import type { Random } from '../level/random';
import type { GameConfig } from '../service/gameConfig';
import { networkAPI } from '../service/networkAPI';
import { beginWinTransition, WIN_TRANSITION_DURATION } from '../ui/winAnimation';
import type { BriskoAnalytics } from './BriskoAnalytics';
import { disableLevel, enableLevel, fixedUpdateLevel, makeLevel } from './levelRegistry';
import type { PlayAPI } from './PlayAPI';
import type { PlayGameState } from './PlayGameState';

// In seconds.
const STEP = 1 / 60;
const LOSE_SLOWDOWN = 0.25;

/** The game loop: steps one level at a time, and replaces it when it is won. */
export class PlayRuntime {
  private readonly playAPI: PlayAPI;
  private readonly listeners: ListenerManager;
  /** Counts the stops, so that a win transition can detect that its run is over. */
  private run = 0;
  private hasUncountedWin = false;
  /** Real time minus game time, in seconds. */
  private lag = 0;
  private slowdownStart = 0;

  constructor(
    private readonly inputEmitter: Subscribable,
    private readonly viewUtils: ViewUtils,
    private readonly scene: Scene,
    editAPI: EditAPI,
    private readonly config: GameConfig,
    private readonly analytics: BriskoAnalytics,
    private readonly playState: PlayGameState,
    private readonly random: Random = Math.random,
  ) {
    this.listeners = new ListenerManager(inputEmitter)
      .registerListener(LifecycleInputs.UPDATE, this.step)
      .registerListener(LifecycleInputs.UI_UPDATE, this.checkEndOfLevel);
    this.playAPI = {
      beginGame: () => {
        playState.setTitleScreenShowing(false);
        analytics.logGameStarted();
      },
      addScore: (points) => playState.addScore(points),
      resetGame: () => {
        this.stop();
        this.start();
        playState.setTitleScreenShowing(false);
        analytics.logLevelRestarted();
      },
      setHowToPlayShowing: (showing) => playState.setHowToPlayScreenShowing(showing),
      getLevelSceneDefinition: editAPI.getLevelSceneDefinition,
      collectCoin: (tier) => playState.collectCoin(tier),
      shareToDiscord: () => {
        networkAPI.sendInventory();
        analytics.logShareToDiscord();
      },
      entityCache: new EntityCache(scene),
    };
  }

  api(): PlayAPI {
    return this.playAPI;
  }

  state(): PlayGameState {
    return this.playState;
  }

  start(): void {
    this.viewUtils.disableControls();
    this.listeners.setEnabled(true);
    this.lag = 0;
    this.playState.resetGame();
    this.loadNextLevel();
  }

  stop(): void {
    // Unless this runtime is running, the camera controls and the current level are not its own.
    if (!this.listeners.isEnabled()) return;
    this.run++;
    this.countWin();
    this.viewUtils.enableControls();
    disableLevel();
    this.playState.resetGame();
    this.listeners.setEnabled(false);
  }

  /** At most one step a frame: a slow device plays in slow motion, and a fast display skips frames. */
  private readonly step = ({ deltaTime }: LifecyclePayload): void => {
    if (this.playState.state().titleScreenShowing || !hasLevel()) return;
    this.lag = Math.min(this.lag + deltaTime, STEP);
    if (this.lag <= 0) return;
    this.lag -= STEP;
    fixedUpdateLevel(STEP * this.timeScale());
    updateCameraControls(this.viewUtils);
  };

  private timeScale(): number {
    if (!this.playState.state().loseShowing) return 1;
    return clamp(1 - (this.scene.time() - this.slowdownStart) / LOSE_SLOWDOWN, 0, 1);
  }

  private readonly checkEndOfLevel = (): void => {
    if (!hasLevel() || this.playState.isUIShowing()) return;
    if (didWin()) {
      win();
      this.runWinTransition();
    }
    if (didLose()) this.lose();
  };

  private async runWinTransition(): Promise<void> {
    const { run } = this;
    this.hasUncountedWin = true;
    this.playState.setWinShowing(true);
    beginWinTransition();
    await asyncSetTimeout(WIN_TRANSITION_DURATION / 2);
    if (run !== this.run) return;
    this.loadNextLevel();
    await asyncSetTimeout(WIN_TRANSITION_DURATION / 2);
    if (run === this.run) this.playState.setWinShowing(false);
  }

  private countWin(): void {
    if (!this.hasUncountedWin) return;
    this.hasUncountedWin = false;
    this.playState.levelWon();
    this.analytics.logLevelWon();
  }

  private lose(): void {
    this.beginTimeSlowdown();
    this.playState.setLoseShowing(true);
    this.analytics.logLevelLost();
    this.playState.levelLost();
  }

  private beginTimeSlowdown(): void {
    this.slowdownStart = this.scene.time();
  }

  private loadNextLevel(): void {
    const { playState, scene, playAPI, config, random } = this;
    playState.setLoseShowing(false);
    this.countWin();
    playState.resetLevel();
    const skippedLevels = Math.floor(Math.max(0, config.debug.startLevelAt - 1));
    const difficultyLevel = playState.state().currentInventory.maxLevel + skippedLevels;
    const levelAnalyticsData = this.analytics.levelData;
    enableLevel(
      makeLevel(
        {
          difficultyLevel,
          levelIndex: difficultyLevel + 1,
          scene,
          playAPI,
          config,
          levelAnalyticsData,
          random,
        },
        this.inputEmitter,
      ),
    );
  }
}
