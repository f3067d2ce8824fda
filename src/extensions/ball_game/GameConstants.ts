import { assetUrl } from '#/core/config/assetUrl';
import { Vector3 } from '#/runtime';
import type { PhysicsState } from './components';

/** The game's tuning. Times are in seconds, angles in radians, vertical speeds in level heights per second. */
export const GameConstants = {
  GRAVITY: -1.8,

  SURFACE_POINT_VALUE: 1,
  LAST_SURFACE_POINT_VALUE_MULTIPLIER: 10,
  LAST_SURFACE_SCORE_TEXT_SCALE_FACTOR: 3,
  BASE_POINT_VALUE_MULTIPLIER: 10,
  EXTRA_MULTIPLIER_PER_LEVEL: 1,

  // The scale and the two distances are multiplied by the level height.
  SCORE_TEXT_BASE_SCALE: 0.05,
  SCORE_TEXT_BASE_PUSH_DISTANCE_UPWARD: 0.05,
  SCORE_TEXT_BASE_PUSH_DISTANCE_OUTWARD: 0.05,
  SCORE_TEXT_BASE_EXTRUSION_DEPTH: 0.1,
  SCORE_TEXT_BASE_KILL_TIME_UNTIL_REMOVAL: 1,

  // Getters, since a component changes the state object that it is given.
  get SCORE_TEXT_PHYSICS_STATE(): PhysicsState {
    return { velocity: 0.5, gravityFactor: 0.5, terminalVelocity: -1000 };
  },
  get COLLECTABLE_COLLECTED_PHYSICS_STATE(): PhysicsState {
    return { velocity: 0.3, gravityFactor: 0.1, terminalVelocity: -1000 };
  },

  /** Per unit of the ball's radius. */
  COLLECTABLE_BASE_SCALE: 6,
  /** Per unit of the ball's distance from the axis. */
  COLLECTABLE_BASE_SPACING: 0.1,
  COLLECTABLE_ROTATE_SPEED: 4,
  COLLECTABLE_COLLECTED_ROTATE_SPEED_FACTOR: 5,
  COLLECTABLE_COLLECTED_KILL_TIME_UNTIL_REMOVAL: 1,
  MIN_SURFACE_ROTATE_SPEED_TO_SPAWN_COLLECTABLE: 0.5,
  COLLECTABLE_COLLIDER_RADIUS_FACTOR: 0.5,

  BALL_LAUNCH_FACTOR: 0.8,
  BALL_LAUNCH_FLAT_AMOUNT: 0.5,
  BALL_LAUNCH_TERMINAL_VELOCITY: -1.4,
  BALL_GRAVITY_FACTOR: 1,
  BALL_SHAKE_FACTOR: 0.005,
  /** How far a surface reaches beyond its edges, as a share of the ball's radius. */
  STICK_ASSIST_PERCENT_BALL: 0.9,

  CAMERA_MOVE_OUT_AT_LAUNCH: 0.05,
  CAMERA_MOVE_OUT_DISTANCE: 1.25,
  CAMERA_MOVE_OUT_AT_INNER_RADIUS_RATIO: 0.84,
  CAMERA_SHAKE_VERTICAL_ROTATE_FACTOR: -0.2,
  CAMERA_OFFSET_SPEED_LERP_FACTOR: 0.05,
  CAMERA_HORIZONTAL_OFFSET_SPEED_FACTOR: 0.07,
  CAMERA_LOOK_DOWN_AMOUNT_MAX: 0.3,

  /** For debugging: a tap wins the level, and no analytics are sent. */
  ALLOW_AUTO_SKIP_LEVEL: false,

  /** By tier. */
  COIN_POINT_VALUE: [1, 2, 5, 10, 20],
  /** The chance of each tier, by the number of coin kinds. */
  COIN_SPAWN_PROBABILITIES: [
    [],
    [1],
    [0.9, 0.1],
    [0.7, 0.2, 0.1],
    [0.65, 0.2, 0.1, 0.05],
    [0.65, 0.2, 0.1, 0.04, 0.01],
  ],
  /** How each tier's threshold moves per difficulty level. */
  COIN_SPAWN_PROBABILITY_PER_LEVEL_INFLUENCE: [-0.0032, -0.004, -0.0034, -0.002, -0.001],
  /** Centres the default coin, whose origin is at its base. */
  COIN_DEFAULT_VISUAL_OFFSET: new Vector3(0, -0.275, 0),
  COIN_DEFAULT_GLTF_URI: assetUrl('gltf-placer/marvento/game/Coin/obj_GameWorld_Coin.gltf'),

  // Spacings and thicknesses are shares of the level height.
  LEVEL_CONFIG_SURFACE_MIN_SPACING: 0.02,
  LEVEL_CONFIG_SURFACE_THICKNESS_MAX: 0.3,
  LEVEL_CONFIG_SURFACE_THICKNESS_MIN: 0.05,
  LEVEL_CONFIG_ROTATION_BUCKETS_MIN: 5,
  LEVEL_CONFIG_ROTATION_BUCKETS_MAX: 9,
  LEVEL_CONFIG_ROTATION_SPEED_STEP: 0.3,
  LEVEL_CONFIG_ROTATION_LEVEL_STEP: 5,
  LEVEL_CONFIG_BALL_MAX_SCALE_TO_THICKNESS_RATIO: 0.35,
  LEVEL_CONFIG_MAX_PUSH_UP: 0.3,
  LEVEL_CONFIG_MAX_PUSH_DOWN: 0.3,
  LEVEL_CONFIG_MAX_SPACING_PERCENT: 0.3,
  LEVEL_CONFIG_MIN_SURFACES_TO_ALLOW_MERGE: 5,
  LEVEL_CONFIG_BASE_STACKS: 7,

  /** The thresholds are pulls in normalized screen coordinates. */
  LAUNCH_CONFIG: {
    launchPower: 0,
    minLaunchThreshold: 0.05,
    maxLaunchThreshold: 0.4,
    rotationFactor: Math.PI,
    rotationFlatAmount: 1.25 * Math.PI,
  },
};

/** The behaviour bits of a surface. */
export const SurfaceAttributes = { NONE: 0, STICKABLE: 1, ROTATABLE: 2, KILLABLE: 4 } as const;
