import { type Entity, type Scene, Transform, Vector3, type ViewUtils } from '#/runtime';
import {
  getOrCreateBallProxy,
  getOrCreateInnerSurfaceProxy,
  getOrCreateOuterSurfaceProxy,
  showProxies,
} from './proxies';

/** Where and how large levels are built, in world units. */
export interface LevelSceneDefinition {
  minSurfaceRadius: number;
  maxSurfaceRadius: number;
  levelHeight: number;
  levelPosition: Vector3;
  /** In radians around the level's axis, from +x towards +z. */
  ballInitialAngle: number;
  ballScale: number;
}

/** Access to the placement proxies. Every operation creates the ones that are missing. */
export interface EditAPI {
  getInnerSurfaceProxy(): Entity;
  getOuterSurfaceProxy(): Entity;
  getBallProxy(): Entity;
  getLevelSceneDefinition(): LevelSceneDefinition;
  /** Shows the proxies and turns the view towards them. */
  enableGamePlacement(): void;
  /** Hides the proxies. Only a game that has the focus may also turn the view towards them. */
  disableGamePlacement(hasFocus: boolean): void;
  readonly viewUtils: ViewUtils;
}

export function createEditAPI(scene: Scene, viewUtils: ViewUtils): EditAPI {
  const setVisible = (visible: boolean) => {
    for (const getProxy of [api.getBallProxy, api.getInnerSurfaceProxy, api.getOuterSurfaceProxy]) getProxy();
    showProxies(scene, visible);
  };
  const focusView = () =>
    viewUtils.focusOnObject(api.getInnerSurfaceProxy().transform().getPosition(new Vector3()));
  const api: EditAPI = {
    getInnerSurfaceProxy: () => getOrCreateInnerSurfaceProxy(scene),
    getOuterSurfaceProxy: () => getOrCreateOuterSurfaceProxy(scene),
    getBallProxy: () => getOrCreateBallProxy(scene),
    getLevelSceneDefinition: () => getLevelSceneDefinition(api),
    enableGamePlacement: () => {
      setVisible(true);
      focusView();
    },
    disableGamePlacement: (hasFocus) => {
      setVisible(false);
      if (hasFocus) focusView();
    },
    viewUtils,
  };
  api.disableGamePlacement(false);
  return api;
}

/** @public */
export function getLevelSceneDefinition(api: EditAPI): LevelSceneDefinition {
  const worldOf = (proxy: Entity) => proxy.transform().getWorldTransform(new Transform());
  const halfDiagonal = ({ scale }: Transform) => Math.hypot(scale.x, scale.z) / 2;
  const inner = worldOf(api.getInnerSurfaceProxy());
  const ball = worldOf(api.getBallProxy());
  return {
    minSurfaceRadius: halfDiagonal(inner),
    maxSurfaceRadius: halfDiagonal(worldOf(api.getOuterSurfaceProxy())),
    levelHeight: inner.scale.y,
    levelPosition: inner.position,
    ballInitialAngle: Math.atan2(ball.position.z - inner.position.z, ball.position.x - inner.position.x),
    ballScale: ball.scale.y,
  };
}

/** Replaces the three proxies with visible default ones. */
export function resetGamePlacement(api: EditAPI): void {
  const getters = [api.getOuterSurfaceProxy, api.getInnerSurfaceProxy, api.getBallProxy];
  for (const getProxy of getters) getProxy().removeForAll();
  for (const getProxy of getters) getProxy();
  api.enableGamePlacement();
}
