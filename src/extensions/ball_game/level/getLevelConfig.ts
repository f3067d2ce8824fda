/*
 * Turns a difficulty and the scene's measurements into the numbers that describe one level.
 * `getLevelTuning` picks the parameters and `layOutSlots` draws the slots as shares of the level
 * height. The loop then walks them from the bottom up, converts them to world units and keeps the
 * surfaces only. Randomness comes from the `random` passed in alone, so the number and order of
 * draws decide which level a given sequence yields.
 */
import { GameConstants, SurfaceAttributes } from '../GameConstants';
import type { PlayAPI } from '../play/PlayAPI';
import { getLevelTuning } from './getLevelTuning';
import { layOutSlots, slotHeight } from './layOutSlots';
import { type Random, randomItem } from './random';

export interface SurfacePosition {
  /** Of the surface's middle above the level's position, in world units like the thickness. */
  initialHeight: number;
  thickness: number;
  /** `SurfaceAttributes` bits. */
  behaviour: number;
  rotationSpeed: number;
  initialRotation: number;
  killOnLaunch: boolean;
}

export interface LevelConfig {
  coinsEverywhere: boolean;
  ballScaleFactor: number;
  surfaceConfig: { outerRadius: number; surfacePositions: SurfacePosition[] };
}

interface Level {
  difficultyLevel: number;
  playAPI: Pick<PlayAPI, 'getLevelSceneDefinition'>;
  random: Random;
}

const BEHAVIOUR = SurfaceAttributes.STICKABLE | SurfaceAttributes.ROTATABLE | SurfaceAttributes.KILLABLE;
/** The ball starts opposite the first surface's opening, or near one of its edges. */
const START_AZIMUTH = 1.25 * Math.PI;
/**
 * Zero is listed twice, so it has half the draws and each edge a quarter.
 */
const START_OFFSETS = [0, -0.65 * Math.PI, 0.65 * Math.PI, 0];
const RADIUS_CYCLE = 5;

/** Draws a level's surfaces for its difficulty and the placed proxies. */
export function getLevelConfig({ difficultyLevel, playAPI, random }: Level): LevelConfig {
  const { minSurfaceRadius, maxSurfaceRadius, levelHeight, ballInitialAngle, ballScale } =
    playAPI.getLevelSceneDefinition();
  const tuning = getLevelTuning(difficultyLevel);
  const speeds = getRotationSpeeds(difficultyLevel, tuning.rotationSpeedFactor);

  const surfacePositions: SurfacePosition[] = [];
  let height = 0;
  for (const slot of layOutSlots(tuning, random)) {
    if (!slot.justSpacing) {
      const isFirst = surfacePositions.length === 0;
      // Speed and rotation are drawn for the first surface too, although it uses neither, which
      // keeps these two draws the same for each surface.
      const speed = randomItem(random, speeds);
      const rotation = random() * 2 * Math.PI;
      surfacePositions.push({
        initialHeight: height + (slot.bottom + slot.thickness / 2) * levelHeight,
        thickness: slot.thickness * levelHeight,
        behaviour: BEHAVIOUR,
        rotationSpeed: isFirst ? 0 : speed,
        initialRotation: isFirst
          ? START_AZIMUTH + randomItem(random, START_OFFSETS) - ballInitialAngle
          : rotation,
        killOnLaunch: isFirst,
      });
    }
    // Runs for gaps as well: a gap adds no surface but lifts those above it.
    height += slotHeight(slot) * levelHeight;
  }

  // Difficulty 7 gives 7 % 5 = 2 and so 0.4 of the way to the maximum radius. The largest share is
  // 0.8.
  const widening = (Math.floor(difficultyLevel) % RADIUS_CYCLE) / RADIUS_CYCLE;
  const meanThickness =
    surfacePositions.reduce((sum, { thickness }) => sum + thickness, 0) / surfacePositions.length;
  const maxBallScale = meanThickness * GameConstants.LEVEL_CONFIG_BALL_MAX_SCALE_TO_THICKNESS_RATIO;
  return {
    coinsEverywhere: tuning.coinsEverywhere,
    ballScaleFactor: Math.min(1, maxBallScale / ballScale),
    surfaceConfig: {
      outerRadius: minSurfaceRadius + (maxSurfaceRadius - minSurfaceRadius) * widening,
      surfacePositions,
    },
  };
}

function getRotationSpeeds(difficultyLevel: number, speedFactor: number): number[] {
  const extra = Math.floor(difficultyLevel / GameConstants.LEVEL_CONFIG_ROTATION_LEVEL_STEP);
  const length = Math.min(
    GameConstants.LEVEL_CONFIG_ROTATION_BUCKETS_MIN + extra,
    GameConstants.LEVEL_CONFIG_ROTATION_BUCKETS_MAX,
  );
  const topSpeed = GameConstants.LEVEL_CONFIG_ROTATION_SPEED_STEP * length * speedFactor;
  // A length of 4 gives -1, -0.5, 0 and 0.5 times the top speed. The zero is dropped because a
  // surface above the first must turn.
  return Array.from({ length }, (_, i) => 2 * (i / length - 0.5) * topSpeed).filter((speed) => speed !== 0);
}
