import { type Entity, Vector3 } from '#/runtime';
import {
  KillableSurfaceComponent,
  KillOnLaunchComponent,
  PhysicsComponent,
  RotatableComponent,
  SphereColliderComponent,
  SpinnableComponent,
  StickyComponent,
  SurfaceColliderComponent,
} from '../components';
import { GameConstants } from '../GameConstants';
import { getCurrentLevel } from '../gameGlobals';
import { handleBallLaunchPowerChanged } from './launching';

const direction = new Vector3();

/** Returns the first surface that has wall at the ball's height and side. */
export function checkBallSurfaceCollisions(): Entity | undefined {
  const level = getCurrentLevel();
  const ball = level.getBallTransform().position;
  const { radius } = level.getBall().get(SphereColliderComponent).state();
  const assist = GameConstants.STICK_ASSIST_PERCENT_BALL * radius;
  const edgeAssist = assist / level.outerRadius;
  return level.entitiesWith(SurfaceColliderComponent).find((surface) => {
    const { position, quaternion, scale } = level.getWorldTransform(surface);
    const { thickness } = surface.get(SurfaceColliderComponent).state();
    if (Math.abs(ball.y - position.y) >= (scale.y * thickness) / 2 + assist) return false;
    direction.subVectors(ball, level.rootTransform.position).setY(0).applyQuaternion(quaternion.invert());
    // The tube is open between its own +X and +Z axes.
    const quarterTurns = (Math.atan2(direction.z, direction.x) / Math.PI) * 2;
    return quarterTurns <= edgeAssist || quarterTurns >= 1 - edgeAssist;
  });
}

/** Returns the surface that the ball now rides on, or undefined if it flies on. */
export function attemptToStickBallToSticky(): Entity | undefined {
  const level = getCurrentLevel();
  const surface = checkBallSurfaceCollisions();
  if (!surface?.has(StickyComponent)) {
    level.levelAnalyticsData.ballStickFailed();
    return undefined;
  }
  if (surface.has(KillableSurfaceComponent)) markVisited(surface);

  const ball = level.getBall();
  ball.get(SpinnableComponent).setState({ speed: surface.tryGet(RotatableComponent)?.state().amount.y ?? 0 });
  const physics = ball.tryDetach(PhysicsComponent);
  const visual = level.getBallVisual();
  visual.tryDetach(RotatableComponent);
  visual.transform().getMutableState().transform.quaternion.identity();
  handleBallLaunchPowerChanged(0);
  if (physics) level.levelAnalyticsData.ballStuck(physics);
  return surface;
}

/** A visited surface goes at the next launch. */
export function markVisited(surface: Entity): void {
  if (!surface.has(KillOnLaunchComponent)) surface.attach(new KillOnLaunchComponent());
}
