import { type Entity, MaterialComponent, TextGeometryComponent, VisibleComponent } from '#/runtime';
import { KillableSurfaceComponent, KillComponent, PhysicsComponent, ScorableComponent } from '../components';
import { GameConstants } from '../GameConstants';
import { getCurrentLevel } from '../gameGlobals';
import { createLevelEntity } from '../level/createLevelEntity';

/** Green stands out from the pink and white stripes, the checks and the gold coins. */
const SCORE_COLOR = 0x00b248;

/** Scores a surface or a coin. Returns the points. */
export function addScore(entity: Entity): number {
  const { scene, levelIndex, playAPI } = getCurrentLevel();
  const isLastSurface =
    entity.has(KillableSurfaceComponent) && scene.componentCount(KillableSurfaceComponent) === 1;
  const points =
    entity.get(ScorableComponent).state().pointValue *
    (isLastSurface ? GameConstants.LAST_SURFACE_POINT_VALUE_MULTIPLIER : 1) *
    levelIndex *
    GameConstants.EXTRA_MULTIPLIER_PER_LEVEL *
    GameConstants.BASE_POINT_VALUE_MULTIPLIER;
  createScoreVisual(points, {
    scaleFactor: isLastSurface ? GameConstants.LAST_SURFACE_SCORE_TEXT_SCALE_FACTOR : 1,
  });
  playAPI.addScore(points);
  return points;
}

/** Lets the points rise from the ball as a 3D text. `scaleFactor` multiplies its size and its lifetime. @public */
export function createScoreVisual(points: number, { scaleFactor = 1 } = {}): void {
  const level = getCurrentLevel();
  const { entityCache } = level.playAPI;
  const timeUntilRemoval = GameConstants.SCORE_TEXT_BASE_KILL_TIME_UNTIL_REMOVAL * scaleFactor;
  const text = createLevelEntity(level, null, `Score ${points}`, 'score')
    .attach(new PhysicsComponent(GameConstants.SCORE_TEXT_PHYSICS_STATE))
    .attach(new KillComponent({ timeUntilRemoval }));
  entityCache.attachComponentOrSetState(text, TextGeometryComponent, {
    text: `+${points}`,
    extrusionDepth: GameConstants.SCORE_TEXT_BASE_EXTRUSION_DEPTH * scaleFactor,
    font: 'Helvetica',
  });
  entityCache.attachComponentOrSetState(text, MaterialComponent, { type: 'UNLIT', baseColor: SCORE_COLOR });
  entityCache.attachComponentOrSetState(text, VisibleComponent, { visible: true });

  const height = level.verticalScale;
  const { position, scale } = text.transform().getMutableState().transform.copy(level.getBallTransform());
  position.y += GameConstants.SCORE_TEXT_BASE_PUSH_DISTANCE_UPWARD * height;
  position.addScaledVector(
    level.getBallForward(),
    -GameConstants.SCORE_TEXT_BASE_PUSH_DISTANCE_OUTWARD * height,
  );
  scale.setScalar(GameConstants.SCORE_TEXT_BASE_SCALE * height * scaleFactor);
}
