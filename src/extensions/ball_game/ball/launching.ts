import { clamp, Vector3 } from '#/runtime';
import {
  KillComponent,
  KillOnLaunchComponent,
  PhysicsComponent,
  RotatableComponent,
  ShakeableComponent,
} from '../components';
import { GameConstants } from '../GameConstants';
import { getCurrentLevel } from '../gameGlobals';

/** Sets the launch power from how far the pointer is pulled down. The ball trembles with it. */
export function handleBallLaunchPowerChanged(pull: number): void {
  const level = getCurrentLevel();
  const { launch, outerRadius, ballDistanceFromOrigin } = level;
  const { minLaunchThreshold: min, maxLaunchThreshold: max } = launch;
  launch.launchPower = clamp((pull - min) / (max - min), 0, 1);
  const size = (outerRadius / GameConstants.CAMERA_MOVE_OUT_AT_INNER_RADIUS_RATIO) * ballDistanceFromOrigin;
  const { amount } = level.getBallVisual().get(ShakeableComponent).getMutableState();
  amount.x = launch.launchPower * GameConstants.BALL_SHAKE_FACTOR * size;
}

/** Returns whether the ball was launched. */
export function attemptToLaunchBall(): boolean {
  const level = getCurrentLevel();
  const { launchPower, rotationFlatAmount, rotationFactor } = level.launch;
  if (level.ballHasPhysics() || launchPower <= 0) return false;
  level.getBall().attach(
    new PhysicsComponent({
      velocity: GameConstants.BALL_LAUNCH_FLAT_AMOUNT + launchPower * GameConstants.BALL_LAUNCH_FACTOR,
      gravityFactor: GameConstants.BALL_GRAVITY_FACTOR,
      terminalVelocity: GameConstants.BALL_LAUNCH_TERMINAL_VELOCITY,
    }),
  );
  const visual = level.getBallVisual();
  visual.get(ShakeableComponent).getMutableState().amount.set(0, 0, 0);
  visual.transform().getMutableState().transform.position.set(0, 0, 0);
  const tumble = -(rotationFlatAmount + launchPower * rotationFactor);
  visual.attach(new RotatableComponent({ amount: new Vector3(tumble, 0, 0) }));
  level.levelAnalyticsData.ballLaunched();
  return true;
}

/** Has the surfaces that the ball has visited removed at the next step. Returns their number. */
export function killTargetedSurfaces(): number {
  const surfaces = getCurrentLevel()
    .entitiesWith(KillOnLaunchComponent)
    .filter((surface) => !surface.has(KillComponent));
  for (const surface of surfaces) surface.attach(new KillComponent({ timeUntilRemoval: 0 }));
  return surfaces.length;
}
