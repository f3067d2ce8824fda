import type { GameLevel } from './level/GameLevel';

/** All of the game's state that outlives a runtime. */
export const gameGlobals = {
  level: null as GameLevel | null,
  nextLevelID: 0,
  smoothedLaunchPower: 0,
  cameraLookDown: 0,
};

export function hasLevel(): boolean {
  return gameGlobals.level !== null;
}

export function getCurrentLevel(): GameLevel {
  if (!gameGlobals.level) throw new Error('no level exists, please do not get yet');
  return gameGlobals.level;
}
