import { Component, registryInstance, type Transform } from '#/runtime';

interface Pose {
  transform: Transform;
}

/** Interpolates an entity between the transforms that its owner sends, on every other device. */
export class TransformSmoothingComponent extends Component<{ durationMs: number }> {
  static readonly className = 'TransformSmoothingComponent';

  // The interpolation in progress. These fields are neither stored nor synchronized.
  from: Pose | null = null;
  /** The pose on screen. */
  current: Pose | null = null;
  to: Pose | null = null;
  startTimeMs = 0;
  currentTimeMs = 0;
  currentInterpolate = 0;

  constructor({ durationMs = 0 } = {}) {
    super({ durationMs });
  }

  /** Sets the entity's transform to the interpolation from `from` to `to` at `currentInterpolate`. */
  smooth(): void {
    const { from, current, to } = this;
    if (!from || !current || !to) return;
    const component = this.entity().transform();
    component.smooth(from, to, this.currentInterpolate);
    component.getTransform(current.transform);
  }
}

registryInstance.register(
  TransformSmoothingComponent,
  (serializer, component) => serializer.serializeNumber('d', component.state().durationMs),
  (deserializer) => new TransformSmoothingComponent({ durationMs: deserializer.deserializeNumber('d') }),
);
