/*
 * Turns the placement definition and the generated layout into the entities of a level.
 * Measurements are written to the level first, because the builders read them from there. The ball
 * and surfaces come next, then the coins, which look up both in the scene. Surfaces hang below a
 * root entity at the level's position, while the ball has no parent and works in world
 * coordinates.
 */
import { assetUrl } from '#/core/config/assetUrl';
import { AxisEnum, lookAt, rotateBy, rotateSpherical } from '#/host/manipulation/rotations';
import {
  BoxGeometryComponent,
  type Entity,
  MaterialComponent,
  Vector2,
  Vector3,
  VisibleComponent,
} from '#/runtime';
import {
  BallComponent,
  BallVisualComponent,
  KillableSurfaceComponent,
  KillOnLaunchComponent,
  RotatableComponent,
  ScorableComponent,
  ShakeableComponent,
  SphereColliderComponent,
  SpinnableComponent,
  StickyComponent,
  SurfaceColliderComponent,
} from '../components';
import { GameConstants, SurfaceAttributes } from '../GameConstants';
import { createCollectableEntities } from './createCollectableEntities';
import { createLevelEntity, setModel } from './createLevelEntity';
import type { GameLevel } from './GameLevel';
import { GameUtils } from './GameUtils';
import { getLevelConfig, type SurfacePosition } from './getLevelConfig';

/** Has a radius of 2 and a height of 0.5. */
const TUBE_URI = assetUrl('prototyping/brisko/threeforthstube.gltf');
const CHECKS_URI = assetUrl('prototyping/brisko/checks.jpg');
const BALL_SHAKES_PER_SECOND = 20;

/** Generates the level's layout and builds all of its entities. */
export function createLevel(level: GameLevel): void {
  const { levelPosition, levelHeight, ballScale, ballInitialAngle } = level.playAPI.getLevelSceneDefinition();
  level.rootTransform.identity().position.copy(levelPosition);
  level.verticalScale = levelHeight;
  level.loseWorldY = levelPosition.y;
  const root = createLevelEntity(level, null, 'Root', 'root');
  root.transform().setPosition(levelPosition);

  level.levelConfig = getLevelConfig(level);
  const { outerRadius, surfacePositions } = level.levelConfig.surfaceConfig;
  const ballDiameter = ballScale * level.levelConfig.ballScaleFactor;
  level.outerRadius = outerRadius;
  // outerRadius / 2 is the tube's radius as scaled in createSurface, so the ball clears it by its
  // own radius. With outerRadius 1 and diameter 0.1 the tube ends at 0.5, the orbit is at 0.6 and
  // the ball begins at 0.55.
  level.ballDistanceFromOrigin = outerRadius / 2 + ballDiameter;

  const ball = createBall(level, ballDiameter, ballInitialAngle);
  for (const [i, surface] of surfacePositions.entries()) createSurface(level, root, `Surface ${i}`, surface);
  createCollectableEntities(level);
  // Raises the ball to the middle of the first surface that goes at launch. Both heights count
  // from the level's position; without such a surface the ball stays at that level.
  const start = surfacePositions.find(({ killOnLaunch }) => killOnLaunch);
  ball.transform().getMutableState().transform.position.y += start?.initialHeight ?? 0;
}

function createBall(level: GameLevel, diameter: number, azimuth: number): Entity {
  const center = level.rootTransform.position;
  const ball = createLevelEntity(level, null, 'Ball Root', 'ball root')
    .attach(new BallComponent())
    .attach(new SpinnableComponent({ speed: 0 }))
    .attach(new SphereColliderComponent({ radius: diameter / 2 }));
  const { position, quaternion } = ball.transform().getMutableState().transform;
  // Starts on the +x side of the axis and swings around it by the azimuth. setX leaves y and z
  // alone, so they must be zero beforehand. The position has to be final before lookAt, since the
  // camera relies on the ball's forward pointing at the axis.
  rotateSpherical(azimuth, 0, center, position.setX(level.ballDistanceFromOrigin).add(center));
  lookAt(position, center, quaternion);
  GameUtils.maybeAddColliderVisual(level, ball, (1.01 * diameter) / 2);

  // The shake is on a child because the "absolute" style writes the entity's position. On the root
  // it would overwrite the place that collisions and the camera read.
  const visual = createLevelEntity(level, ball, 'Ball Visual', 'ball visual')
    .attach(
      new ShakeableComponent({ amount: new Vector3(), frequency: BALL_SHAKES_PER_SECOND, style: 'absolute' }),
    )
    .attach(new BallVisualComponent());
  const { gltfUrl } = level.config.ball;
  if (gltfUrl) {
    setModel(level, visual, assetUrl(gltfUrl), new Vector3().setScalar(diameter));
  } else {
    const { entityCache } = level.playAPI;
    // A pooled entity keeps its VisibleComponent and was hidden when it was cached, so visibility
    // has to be written back.
    entityCache.attachComponentOrSetState(visual, VisibleComponent, { visible: true });
    entityCache.attachComponentOrSetState(
      visual,
      BoxGeometryComponent,
      BoxGeometryComponent.createCube(diameter).state(),
    );
    entityCache.attachComponentOrSetState(visual, MaterialComponent, {
      type: 'PHYSICAL',
      baseColor: 0xff0000,
    });
  }
  return ball;
}

function createSurface(level: GameLevel, root: Entity, name: string, layout: SurfacePosition): void {
  const { initialHeight, thickness, behaviour, rotationSpeed, initialRotation, killOnLaunch } = layout;
  const surface = createLevelEntity(level, root, name, 'surface root')
    .attach(new SurfaceColliderComponent({ thickness }))
    .attach(new ScorableComponent({ pointValue: GameConstants.SURFACE_POINT_VALUE }));
  // The behaviour bits are tested independently, so a surface can be sticky, killable, both or
  // neither.
  if (behaviour & SurfaceAttributes.STICKABLE) surface.attach(new StickyComponent());
  if (behaviour & SurfaceAttributes.KILLABLE) surface.attach(new KillableSurfaceComponent());
  // A surface that goes at launch never gets a rotation, even with the ROTATABLE bit. That matches
  // the speed of 0 with which the ball starts.
  if (killOnLaunch) {
    surface.attach(new KillOnLaunchComponent());
  } else if (behaviour & SurfaceAttributes.ROTATABLE && rotationSpeed !== 0) {
    surface.attach(new RotatableComponent({ amount: new Vector3(0, rotationSpeed, 0) }));
  }
  const { position, quaternion } = surface.transform().getMutableState().transform;
  position.y = initialHeight;
  rotateBy(AxisEnum.up, initialRotation, quaternion);

  // Fits the tube model, of radius 2 and height 0.5, to radius outerRadius / 2 and height
  // thickness. With outerRadius 1 and thickness 0.1 the scale is 0.25, 0.2, 0.25, which gives
  // radius 0.5 and height 0.1.
  const scale = new Vector3(level.outerRadius / 4, 2 * thickness, level.outerRadius / 4);
  // The horizontal repeat grows with the radius and shrinks with the thickness, which keeps the
  // texture's proportions across surfaces. An xRepeat of 2 gives the circumference divided by the
  // thickness: about 31.4 for outerRadius 1 and thickness 0.1.
  const setMaterial = (entity: Entity, xRepeat: number, map: string, normalMap = '') =>
    level.playAPI.entityCache.attachComponentOrSetState(entity, MaterialComponent, {
      type: 'PHYSICAL',
      // Both are always written, to replace the textures of a pooled entity.
      map: map ? assetUrl(map) : undefined,
      normalMap: normalMap ? assetUrl(normalMap) : undefined,
      repeat: new Vector2((xRepeat * 2 * Math.PI * scale.x) / thickness, 1),
    });

  // The checkered tube shows only once this is the finish surface.
  setModel(level, surface, TUBE_URI, scale, false);
  setMaterial(surface, 2, CHECKS_URI);

  for (const [i, asset] of level.config.surfaceAssets.entries()) {
    const uri = assetUrl(asset.gltfUrl);
    const visual = createLevelEntity(level, surface, `${name}Visual${i}`, `surface visual ${uri}`);
    setModel(level, visual, uri, scale);
    // The pool retains materials, so an asset without an override must drop the one a previous
    // user may have left. An xRepeat of 0 or none counts as 1.
    if (asset.overrideMaterial) setMaterial(visual, asset.xRepeat || 1, asset.map, asset.normalMap);
    else visual.tryDetach(MaterialComponent);
  }
}
