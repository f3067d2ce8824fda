/*
 * Adds coins to a level whose ball and surfaces already exist, since coin size comes from the
 * ball's collider and row heights from the killable surfaces. For each fast enough surface a
 * pattern is drawn, and its places are laid out along the ball's orbit. Each coin is a root entity
 * with collider and score, plus a spinning visual below it. All draws use the level's own random
 * source, so adding or reordering one changes what later draws yield.
 */
import { assetUrl } from '#/core/config/assetUrl';
import { AxisEnum, rotateBy } from '#/host/manipulation/rotations';
import { Vector3 } from '#/runtime';
import {
  CoinComponent,
  CollectableComponent,
  KillableSurfaceComponent,
  RotatableComponent,
  ScorableComponent,
  SphereColliderComponent,
} from '../components';
import { GameConstants } from '../GameConstants';
import { createLevelEntity, setModel } from './createLevelEntity';
import type { GameLevel } from './GameLevel';
import { GameUtils } from './GameUtils';
import { randomItem } from './random';
import { randomTuning } from './randomTuning';

/** In a pattern, "1" is a coin and "0" an empty place. */
const STRIPS: [frequency: number, minLevelIndex: number, pattern: string][] = [
  [3, 2, '1'],
  [1, 2, '11'],
  [5, 3, '111'],
  [3, 4, '10101'],
  [1, 4, '10001'],
  [5, 5, '11111'],
  [1, 5, '1111111'],
  [3, 5, '101010101'],
  [3, 10, '111111111'],
  [3, 15, '1001001001001'],
  [3, 20, '11001100110011'],
];
const EVERYWHERE_STRIP = '111111';
/**
 * Handed to callers as it is and compared by value, so it must stay unmodified.
 */
const NO_OFFSET = new Vector3();

/** Puts rows of coins on the ball's orbit, at the height of the faster surfaces. */
export function createCollectableEntities(level: GameLevel): void {
  const distance = level.ballDistanceFromOrigin;
  const scale =
    GameConstants.COLLECTABLE_BASE_SCALE * level.getBall().get(SphereColliderComponent).state().radius;
  const radius = scale * GameConstants.COLLECTABLE_COLLIDER_RADIUS_FACTOR;
  // Spacing is an arc length. The floor of 2.2 radii keeps neighbouring colliders, each 2 radii
  // wide, apart along the arc.
  const spacing = Math.max(GameConstants.COLLECTABLE_BASE_SPACING * distance, 2.2 * radius);
  for (const surface of level.entitiesWith(KillableSurfaceComponent)) {
    // The length drops the sign, so both turning directions count alike. A surface without a
    // RotatableComponent, such as the start surface, counts as speed 0.
    const speed = surface.tryGet(RotatableComponent)?.state().amount.length() ?? 0;
    if (speed < GameConstants.MIN_SURFACE_ROTATE_SPEED_TO_SPAWN_COLLECTABLE) continue;
    const pattern = choosePattern(level, spacing);
    if (!pattern) continue;
    const height = level.getWorldTransform(surface).position.y;
    const start = level.random() * 2 * Math.PI;
    // Dividing arc length by the orbit's radius gives radians: spacing 0.3 at distance 1.5 is 0.2,
    // so "101" puts coins at start and start + 0.4.
    for (const [i, place] of [...pattern].entries()) {
      if (place === '1') createCoin(level, scale, start + (i * spacing) / distance, height);
    }
  }
}

/** Returns an empty string for no row. */
function choosePattern(level: GameLevel, spacing: number): string {
  if (level.levelConfig.coinsEverywhere) return EVERYWHERE_STRIP;
  if (randomTuning.getCollectableStripSpawnChance(level) > level.random()) return '';
  // Repeating a pattern by its frequency turns a uniform pick into a weighted one: at level 2, "1"
  // is entered three times and "11" once. A row may span at most one radian, so with spacing 0.2
  // at distance 1 five places fit (0.8) and seven do not (1.2).
  const patterns = STRIPS.flatMap(([frequency, minLevelIndex, pattern]) => {
    const fits = (pattern.length - 1) * spacing <= level.ballDistanceFromOrigin;
    return fits && minLevelIndex <= level.levelIndex ? Array<string>(frequency).fill(pattern) : [];
  });
  // No pattern is allowed at level 1, so the list can be empty.
  return patterns.length > 0 ? randomItem(level.random, patterns) : '';
}

function createCoin(level: GameLevel, scale: number, azimuth: number, height: number): void {
  const { pointValue, gltfUrl, visualOffset, coinValue } = getCoinInformation(level);
  const radius = scale * GameConstants.COLLECTABLE_COLLIDER_RADIUS_FACTOR;
  const root = createLevelEntity(level, null, 'Collectable Root', `collectable root${gltfUrl}`)
    .attach(new CollectableComponent())
    .attach(new SphereColliderComponent({ radius }))
    .attach(new ScorableComponent({ pointValue }))
    .attach(new CoinComponent({ value: coinValue }));
  GameUtils.maybeAddColliderVisual(level, root, radius);

  const { position, quaternion } = root.transform().getMutableState().transform;
  position
    .set(Math.cos(azimuth), 0, Math.sin(azimuth))
    .multiplyScalar(level.ballDistanceFromOrigin)
    .add(level.rootTransform.position)
    .setY(height);
  // Neighbouring coins are out of phase, so a row turns in a wave.
  rotateBy(AxisEnum.up, 0.9 * azimuth, quaternion.copy(level.getBallTransform().quaternion));

  let parent = root;
  // The offset sits on an entity above the spinning one, so the model turns about its own axis
  // instead of circling the root. The clone protects the shared offset vector from the scaling.
  if (!visualOffset.equals(NO_OFFSET)) {
    parent = createLevelEntity(level, root, 'Collectable Asset Offset', `collectable offset${gltfUrl}`);
    parent.transform().setPosition(visualOffset.clone().multiplyScalar(scale));
  }
  const visual = createLevelEntity(level, parent, 'Collectable Visual', 'collectable visual');
  visual.attach(
    new RotatableComponent({ amount: new Vector3(0, GameConstants.COLLECTABLE_ROTATE_SPEED, 0) }),
  );
  setModel(level, visual, gltfUrl, new Vector3().setScalar(scale));
}

/** Draws a coin kind. The higher tiers come more often as the difficulty grows. @public */
export function getCoinInformation(level: Pick<GameLevel, 'config' | 'difficultyLevel' | 'random'>) {
  const { collectables } = level.config;
  // A number of collectables without a table gives no chances, which leaves tier 0.
  const chances: number[] = GameConstants.COIN_SPAWN_PROBABILITIES[collectables.length] ?? [];
  const draw = level.random();
  let tier = 0;
  // Walks the cumulative chances; the last tier takes whatever remains. The influence shifts only
  // the current threshold and is not carried into the sum. With chances 0.7 and 0.3, an influence
  // of -0.02 and difficulty 5, the threshold is 0.6, so a draw of 0.65 gives tier 1.
  for (let sum = 0; tier < chances.length - 1; tier++) {
    sum += chances[tier] as number;
    const influence = GameConstants.COIN_SPAWN_PROBABILITY_PER_LEVEL_INFLUENCE[tier] as number;
    if (draw < sum + influence * level.difficultyLevel) break;
  }
  const gltfUrl = assetUrl(collectables[tier]?.gltfUrl || GameConstants.COIN_DEFAULT_GLTF_URI);
  const isDefault = gltfUrl === GameConstants.COIN_DEFAULT_GLTF_URI;
  return {
    pointValue: GameConstants.COIN_POINT_VALUE[tier] as number,
    gltfUrl,
    visualOffset: isDefault ? GameConstants.COIN_DEFAULT_VISUAL_OFFSET : NO_OFFSET,
    coinValue: tier,
  };
}
