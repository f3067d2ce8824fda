/*
 * Places the camera beyond the ball, outside the tubes, and turns it to face the ball. Each call
 * first eases state kept in the level and in gameGlobals, then derives the camera's distance and
 * angles from it. Flight sets the look-down angle directly; launch power is smoothed only while
 * the ball is not flying.
 */
import { lookAt, rotateSpherical } from '#/host/manipulation/rotations';
import { clamp, Quaternion, Vector3, type ViewUtils } from '#/runtime';
import { SpinnableComponent } from '../components';
import { GameConstants } from '../GameConstants';
import { gameGlobals, getCurrentLevel } from '../gameGlobals';

const BASE_PITCH = 0.02 * Math.PI;
const EASING = GameConstants.CAMERA_OFFSET_SPEED_LERP_FACTOR;

const eye = new Vector3();
const orientation = new Quaternion();

/** Follows the ball from outside the tubes. A drawn launch pulls the camera back and down; a fall raises it. */
export function updateCameraControls(viewUtils: ViewUtils): void {
  const level = getCurrentLevel();
  const { speed } = level.getBall().get(SpinnableComponent).state();
  level.cameraRotateOffset += (speed - level.cameraRotateOffset) * EASING;

  const flight = level.ballHasPhysics()?.state();
  if (flight) {
    // Upward velocity is positive and terminalVelocity negative, so a rising ball clamps to 0, and
    // -1 against -2 gives 0.5.
    const fall = clamp(flight.velocity / flight.terminalVelocity, 0, 1);
    gameGlobals.cameraLookDown = fall * GameConstants.CAMERA_LOOK_DOWN_AMOUNT_MAX;
  } else {
    gameGlobals.smoothedLaunchPower += (level.launch.launchPower - gameGlobals.smoothedLaunchPower) * EASING;
    gameGlobals.cameraLookDown *= 1 - EASING;
  }

  const { smoothedLaunchPower: power, cameraLookDown } = gameGlobals;
  const distance =
    (level.outerRadius / GameConstants.CAMERA_MOVE_OUT_AT_INNER_RADIUS_RATIO) *
    (GameConstants.CAMERA_MOVE_OUT_DISTANCE + GameConstants.CAMERA_MOVE_OUT_AT_LAUNCH * power);
  const ball = level.getBallTransform();
  // Forward points at the axis, so the negative factor puts the eye on the outer side of the ball.
  ball.getForward(eye).multiplyScalar(-distance).add(ball.position);
  rotateSpherical(
    level.cameraRotateOffset * GameConstants.CAMERA_HORIZONTAL_OFFSET_SPEED_FACTOR,
    BASE_PITCH + GameConstants.CAMERA_SHAKE_VERTICAL_ROTATE_FACTOR * power + cameraLookDown,
    ball.position,
    eye,
  );
  viewUtils.setPosition(eye);
  viewUtils.setQuaternion(lookAt(eye, ball.position, orientation));
}
