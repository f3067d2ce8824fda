/*
 * Replaces the jumps between received transforms with a movement over several frames. On each
 * update, a changed transform on an entity owned by another device becomes the new target, and the
 * entity is then moved one step from the pose on screen towards it. The progress lives on the
 * `TransformSmoothingComponent`, so the controller holds nothing per entity.
 */
import {
  type Entity,
  type InputEmitter,
  LifecycleInputs,
  type LifecyclePayload,
  type Scene,
  type Transform,
  TransformComponent,
  VisibleComponent,
} from '#/runtime';
import { TransformSmoothingComponent } from './TransformSmoothingComponent';

/** A little longer than the sync interval, so that a steady movement never pauses. */
const MIN_DURATION_MS = 170;

/** Interpolates the received transforms of entities that have a `TransformSmoothingComponent`. */
export class TransformSmoothingController {
  private deltaMs = 0;

  constructor(private readonly scene: Scene) {}

  mount(inputEmitter: InputEmitter): void {
    inputEmitter.on(LifecycleInputs.UPDATE, this.update);
  }

  unmount(inputEmitter: InputEmitter): void {
    inputEmitter.remove(LifecycleInputs.UPDATE, this.update);
  }

  private readonly update = ({ deltaTime }: LifecyclePayload): void => {
    this.deltaMs = deltaTime * 1000;
    this.scene.forEachWithComponent(TransformSmoothingComponent, this.updateEntity);
  };

  private readonly updateEntity = (entity: Entity, smoother: TransformSmoothingComponent): void => {
    const delta = this.scene.delta();
    const transform = entity.tryGet(TransformComponent);
    const isRemote = transform !== null && !smoother.isOwned();
    if (isRemote && delta.getDirtyComponentsOfType(TransformComponent).has(transform)) {
      this.retarget(smoother, transform.state().transform);
    }

    const visibility = entity.tryGet(VisibleComponent);
    // Setting the start to 0 makes `elapsed` the whole scene time, normally far beyond the
    // duration. Clearing `current` makes `retarget` start from the received pose, so both ends are
    // equal.
    if (visibility && delta.getDirtyComponentsOfType(VisibleComponent).has(visibility)) {
      // Hiding stops the interpolation. When shown again, the entity snaps to its next transform.
      if (visibility.state().visible) smoother.current = null;
      else smoother.startTimeMs = 0;
    }

    const { durationMs } = smoother.state();
    const elapsed = smoother.currentTimeMs - smoother.startTimeMs;
    // With a duration of 170 ms and frames of 85 ms, the steps after a new target reach 0.5, 1 and
    // 1 again. Then `elapsed` is 255 and the transform is left alone.
    if (!isRemote || !smoother.to || elapsed > durationMs) return;
    smoother.currentTimeMs += this.deltaMs;
    smoother.currentInterpolate = Math.min(1, (elapsed + this.deltaMs) / durationMs);
    smoother.smooth();
  };

  private retarget(smoother: TransformSmoothingComponent, received: Transform): void {
    // Also filters out the transform that `smooth` wrote itself, since it reads that pose back
    // into `current`.
    if (smoother.current?.transform.equals(received)) return;
    smoother.current ??= { transform: received.clone() };
    smoother.from ??= { transform: received.clone() };
    smoother.to ??= { transform: received.clone() };
    // Starts from the pose on screen, not the old target, so a transform arriving midway causes no
    // jump. The values are copied because `smooth` keeps writing to `current`.
    smoother.from.transform.copy(smoother.current.transform);
    smoother.to.transform.copy(received);
    smoother.startTimeMs = this.scene.time() * 1000;
    smoother.currentTimeMs = smoother.startTimeMs;
    if (smoother.state().durationMs < MIN_DURATION_MS) smoother.setState({ durationMs: MIN_DURATION_MS });
  }
}
