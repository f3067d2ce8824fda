import type { DragSelectInputProcessor } from '#/editor/gestures/DragSelectInputProcessor';
import {
  type ComponentClass,
  type Entity,
  getOrCreateTagComponentClass,
  type Scene,
  Transform,
  Vector3,
} from '#/runtime';
import { BallComponent, BallVisualComponent, PhysicsComponent } from '../components';
import { GameConstants } from '../GameConstants';
import type { PlayAPI } from '../play/PlayAPI';
import type { GameConfig } from '../service/gameConfig';
import type { LevelConfig } from './getLevelConfig';
import type { Random } from './random';

export interface InputProcessors {
  readonly dragSelect: DragSelectInputProcessor;
  timeLeftUntilBallCanStick: number;
  /** The pointer's height at the first event of the current drag. */
  firstDragY: number;
}

export interface LevelAnalytics {
  reset(): void;
  ballLaunched(): void;
  ballStickFailed(): void;
  ballStuck(physics: PhysicsComponent): void;
}

export type GameLevelInit = Pick<
  GameLevel,
  | 'id'
  | 'difficultyLevel'
  | 'levelIndex'
  | 'scene'
  | 'playAPI'
  | 'config'
  | 'levelAnalyticsData'
  | 'input'
  | 'random'
>;

const UNBUILT: LevelConfig = {
  coinsEverywhere: false,
  ballScaleFactor: 1,
  surfaceConfig: { outerRadius: 1, surfacePositions: [] },
};

const ballTransform = new Transform();
const ballForward = new Vector3();
const worldTransform = new Transform();

/** One level. Its accessors return shared scratch objects: copy what you keep. */
export class GameLevel {
  readonly id: number;
  /** Carried by every entity of this level. */
  readonly tag: ReturnType<typeof getOrCreateTagComponentClass>;
  readonly difficultyLevel: number;
  /** The level's number, from 1. */
  readonly levelIndex: number;
  readonly scene: Scene;
  readonly playAPI: PlayAPI;
  readonly config: GameConfig;
  readonly levelAnalyticsData: LevelAnalytics;
  readonly input: InputProcessors;
  readonly random: Random;
  readonly launch = { ...GameConstants.LAUNCH_CONFIG };
  /** The ball's spin speed, smoothed for the camera. */
  cameraRotateOffset = 0;

  // Set when the level is built.
  readonly rootTransform = new Transform();
  /** The level's height. */
  verticalScale = 1;
  ballDistanceFromOrigin = 1;
  loseWorldY = 0;
  outerRadius = 1;
  levelConfig = UNBUILT;

  constructor(init: GameLevelInit) {
    this.id = init.id;
    this.tag = getOrCreateTagComponentClass(`BriskoLevelInstance_${init.id}`);
    this.difficultyLevel = init.difficultyLevel;
    this.levelIndex = init.levelIndex;
    this.scene = init.scene;
    this.playAPI = init.playAPI;
    this.config = init.config;
    this.levelAnalyticsData = init.levelAnalyticsData;
    this.input = init.input;
    this.random = init.random;
  }

  getBall(): Entity {
    return this.getBallPart(BallComponent);
  }

  getBallVisual(): Entity {
    return this.getBallPart(BallVisualComponent);
  }

  getBallTransform(): Transform {
    const ball = this.scene.tryGetFirstWithComponent(BallComponent);
    return ball ? ball.transform().getWorldTransform(ballTransform) : ballTransform.identity();
  }

  /** Points at the level's axis. */
  getBallForward(): Vector3 {
    return this.getBallTransform().getForward(ballForward);
  }

  /** Returns the ball's physics component, which it has exactly while it flies. */
  ballHasPhysics(): PhysicsComponent | null {
    return this.scene.tryGetFirstWithComponent(BallComponent)?.tryGet(PhysicsComponent) ?? null;
  }

  getWorldTransform(entity: Entity): Transform {
    return entity.transform().getWorldTransform(worldTransform);
  }

  /** Returns a snapshot, in the scene's order. */
  entitiesWith(type: ComponentClass): Entity[] {
    const entities: Entity[] = [];
    this.scene.forEachWithComponent(type, (entity) => entities.push(entity));
    return entities;
  }

  /** Returns all of the level's entities to the pool. */
  clearEntities(): void {
    for (const entity of this.entitiesWith(this.tag))
      this.playAPI.entityCache.addEntityAndChildrenToCache(entity);
  }

  private getBallPart(tag: ComponentClass): Entity {
    const entity = this.scene.tryGetFirstWithComponent(tag);
    if (!entity) throw new Error('level not running, please do not try to get the ball');
    return entity;
  }
}
