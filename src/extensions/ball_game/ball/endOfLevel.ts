import { type Entity, VisibleComponent } from '#/runtime';
import { KillableSurfaceComponent, KillOnLaunchComponent } from '../components';
import { getCurrentLevel } from '../gameGlobals';
import { processCollectableFinishLineCollisions } from './collecting';

/** When only one surface is left besides the ball's, it gets the checkered look of a finish line. */
export function maybeSetFinishSurface(stuckTo: Entity): void {
  const level = getCurrentLevel();
  const surfaces = level.entitiesWith(KillableSurfaceComponent);
  const finish = surfaces.find((surface) => surface !== stuckTo);
  if (surfaces.length !== 2 || !finish) return;
  finish
    .transform()
    .forEachChild((visual) => level.playAPI.entityCache.addEntityAndChildrenToCache(visual.entity()));
  finish.get(VisibleComponent).setVisible(true);
}

/** True once the ball has visited every remaining surface. */
export function didWin(): boolean {
  const { scene } = getCurrentLevel();
  return scene.componentCount(KillableSurfaceComponent) === scene.componentCount(KillOnLaunchComponent);
}

export function win(): void {
  processCollectableFinishLineCollisions();
}

export function didLose(): boolean {
  const level = getCurrentLevel();
  return level.getBallTransform().position.y < level.loseWorldY;
}
