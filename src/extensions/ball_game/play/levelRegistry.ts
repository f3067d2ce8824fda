import type { Subscribable } from '#/editor/gestures/ListenerManager';
import { updateBallCollectableCollisions } from '../ball/collecting';
import {
  disableInputProcessors,
  enableInputProcessors,
  makeInputProcessors,
  updateInputProcessors,
} from '../ball/inputProcessors';
import { gameGlobals } from '../gameGlobals';
import { createLevel } from '../level/createLevel';
import { GameLevel, type GameLevelInit } from '../level/GameLevel';
import { updatePhysics, updateRemoval, updateRotation, updateShake, updateSpin } from '../level/systems';

/** Creates an empty level; `enableLevel` builds it. */
export function makeLevel(init: Omit<GameLevelInit, 'id' | 'input'>, inputEmitter: Subscribable): GameLevel {
  return new GameLevel({ ...init, id: gameGlobals.nextLevelID++, input: makeInputProcessors(inputEmitter) });
}

export function enableLevel(level: GameLevel): void {
  disableLevel();
  gameGlobals.level = level;
  resetLevel();
  enableInputProcessors(level);
}

export function disableLevel(): void {
  const { level } = gameGlobals;
  if (!level) return;
  level.clearEntities();
  disableInputProcessors(level);
  gameGlobals.level = null;
}

/** Generates the current level anew. @public */
export function resetLevel(): void {
  const { level } = gameGlobals;
  if (!level) return;
  level.clearEntities();
  createLevel(level);
  level.levelAnalyticsData.reset();
}

export function fixedUpdateLevel(dt: number): void {
  const { level } = gameGlobals;
  if (!level) return;
  updateInputProcessors(dt);
  updatePhysics(level, dt);
  updateSpin(level, dt);
  updateShake(level, dt);
  updateRotation(level, dt);
  updateRemoval(level, dt);
  updateBallCollectableCollisions();
}
