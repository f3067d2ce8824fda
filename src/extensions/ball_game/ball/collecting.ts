import { type Entity, Vector3 } from '#/runtime';
import {
  CoinComponent,
  CollectableComponent,
  KillComponent,
  KillOnLaunchComponent,
  PhysicsComponent,
  RotatableComponent,
  SphereColliderComponent,
  SurfaceColliderComponent,
} from '../components';
import { GameConstants } from '../GameConstants';
import { getCurrentLevel } from '../gameGlobals';
import { addScore } from './scoring';

// The ball and the coins have no parent, so their local positions are world positions.
const positionOf = (entity: Entity) => entity.transform().state().transform.position;
const radiusOf = (entity: Entity) => entity.get(SphereColliderComponent).state().radius;

/** Collects at most one of the coins that touch the ball. */
export function updateBallCollectableCollisions(): void {
  const level = getCurrentLevel();
  const ball = level.getBall();
  const position = positionOf(ball);
  const radius = radiusOf(ball);
  let touched: Entity | undefined;
  level.scene.forEachWithComponent(CollectableComponent, (coin) => {
    if (positionOf(coin).distanceToSquared(position) < (radius + radiusOf(coin)) ** 2) touched = coin;
  });
  if (touched) collect(touched);
}

/** Collects every coin at the height of the surface that the ball is on. */
export function processCollectableFinishLineCollisions(): void {
  const level = getCurrentLevel();
  for (const surface of level.entitiesWith(KillOnLaunchComponent)) {
    const { y } = level.getWorldTransform(surface).position;
    const { thickness } = surface.get(SurfaceColliderComponent).state();
    for (const coin of level.entitiesWith(CollectableComponent)) {
      if (Math.abs(positionOf(coin).y - y) < thickness / 2 + radiusOf(coin)) collect(coin);
    }
  }
}

function collect(coin: Entity): void {
  const { playAPI } = getCurrentLevel();
  addScore(coin);
  const tier = coin.tryDetach(CoinComponent)?.state().value;
  if (tier !== undefined) playAPI.collectCoin(tier);
  coin.detach(CollectableComponent);
  coin.detach(SphereColliderComponent);

  playAPI.entityCache.attachComponentOrSetState(
    coin,
    PhysicsComponent,
    GameConstants.COLLECTABLE_COLLECTED_PHYSICS_STATE,
  );
  if (!coin.has(RotatableComponent)) {
    coin.attach(
      new RotatableComponent({ amount: new Vector3(0, GameConstants.COLLECTABLE_ROTATE_SPEED, 0) }),
    );
  }
  const { amount } = coin.get(RotatableComponent).getMutableState();
  amount.multiplyScalar(GameConstants.COLLECTABLE_COLLECTED_ROTATE_SPEED_FACTOR);
  coin.attach(
    new KillComponent({ timeUntilRemoval: GameConstants.COLLECTABLE_COLLECTED_KILL_TIME_UNTIL_REMOVAL }),
  );
}
