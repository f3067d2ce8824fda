// No imports: the local service builds its sample hoop from these values.

export const MIN_PLAYERS = 1;
/** The number of score panels. It does not limit who may join. */
export const MAX_PLAYERS = 4;

export const BALL_PHYSICS_MATERIAL = 'BALL';
export const FLOOR_PHYSICS_MATERIAL = 'FLOOR';
export const TRIGGER_PHYSICS_MATERIAL = 'TRIGGER';

/** Collision filter bits. */
export const HOOP_GROUP = 1;
export const BALL_GROUP = 2;

export const HOOP_ENTITY_NAME = 'Hoop';
export const HOOP_SCALE = 0.325;
export const HOOP_ANIMATION = 'Rotate';

export const TagNames = {
  hoop: 'BasketballHoop',
  ground: 'BasketballGround',
  trigger: 'BasketballTrigger',
  /** On the hoop and on each of its colliders. */
  hoopCollision: 'BasketballHoopCollision',
} as const;

/** Paths on the asset host. */
export const BasketballAssets = {
  hoopModel: 'basketball/hoop_copy/obj_Basketball_Hoop.gltf',
  ballModel: 'basketball/normalBall/obj_Basketball.gltf',
  preGameTitle: 'basketball/ui/UI_PreGame_Title.png',
  preGameBall: 'basketball/ui/UI_PreGame_Ball.png',
  preGameOrangeBtn: 'basketball/ui/UI_PreGame_OrangeBtn.png',
  preGameGreenBtn: 'basketball/ui/UI_PreGame_GreenBtn.png',
  inGameLeftScoreOrange: 'basketball/ui/UI_InGame_LeftScoreOrange.png',
  inGameRightScoreGreen: 'basketball/ui/UI_InGame_RightScoreGreen.png',
  inGameBall: 'basketball/ui/UI_InGame_BallBtn.png',
  shootSound: 'basketball/sounds/Toss.mp3',
  scoreSound: 'basketball/sounds/Score.mp3',
} as const;
