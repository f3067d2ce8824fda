import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { SchedulerController } from '#/host/SchedulerController';
import { type ActorNumber, type Entity, type Vector3, ViewModes } from '#/runtime';
import { Basketball } from './Basketball';
import { BasketballComponent } from './components';

const BALL_COUNT = 5;
/** How long a ball stays after it first touches the ground. */
const RETIRE_AFTER_SECONDS = 5;

/** This device's balls. They are created once and reused. */
export class BasketballPool {
  private balls: Basketball[] = [];
  private free: Basketball[] = [];
  /** Oldest first. */
  private readonly inFlight = new Set<Basketball>();
  private readonly retiring = new Set<Basketball>();
  private scheduler!: SchedulerController;

  mount(api: ExtensionAPI): void {
    const { scene } = api;
    // Balls are stored with the scene, so an earlier session may have left some in mid-air.
    scene.forEachWithComponent(BasketballComponent, (entity, ball) => {
      if (ball.isOwned() || !api.composerFlags.useQuorvel) entity.remove();
    });
    this.scheduler = new SchedulerController(api.inputEmitter.inputEmitter(), scene);
    const length = api.viewMode() === ViewModes.REMOTE ? 0 : BALL_COUNT;
    this.balls = Array.from({ length }, () => new Basketball(api));
    this.free = [...this.balls];
  }

  /** Shoots a free ball, or recalls the oldest one in flight. `parent` is the hoop's. */
  shootBall(direction: Vector3, parent: Entity | null): void {
    const [oldest] = this.inFlight;
    if (this.free.length === 0 && oldest) this.retire(oldest);
    const ball = this.free.pop();
    if (!ball) return;
    ball.setVisible(true);
    ball.shootBall(direction, parent);
    this.inFlight.add(ball);
  }

  getBallForEntity(entity: Entity): Basketball | null {
    return this.balls.find((ball) => ball.getEntity() === entity) ?? null;
  }

  onCollision(ball: Basketball, kind: string): void {
    if (kind !== 'Ground' || this.retiring.has(ball)) return;
    this.retiring.add(ball);
    this.scheduler.schedule({
      delay: RETIRE_AFTER_SECONDS,
      onComplete: () => {
        this.retiring.delete(ball);
        this.retire(ball);
      },
    });
  }

  /** Retires the balls that fly in the coordinate system of a device that has left. */
  retireBallsWithoutFrame(): void {
    for (const ball of this.inFlight) if (ball.hasLostFrame()) this.retire(ball);
  }

  setOwner(owner: ActorNumber): void {
    for (const ball of this.balls) ball.getEntity().get(BasketballComponent).setState({ owner });
  }

  /** Hides the balls. Those in flight keep flying. */
  onExitFocus(): void {
    for (const ball of this.balls) ball.setVisible(false);
  }

  private retire(ball: Basketball): void {
    if (!this.inFlight.delete(ball)) return;
    ball.killBall();
    ball.setVisible(false);
    this.free.push(ball);
  }
}
