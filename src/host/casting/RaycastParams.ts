/** The targets of a cast, as bit flags. */
export const GenericCasterRaycastTypes = Object.freeze({
  /** Real surfaces detected by AR. Their hits arrive asynchronously. */
  WorldCast: 1,
  /** Objects that the view renders. */
  ViewCast: 2,
  /** The collision mesh of the space. */
  PhysicsCast: 4,
});

const { WorldCast, ViewCast, PhysicsCast } = GenericCasterRaycastTypes;

export class RaycastParams {
  static readonly All = new RaycastParams(WorldCast | ViewCast | PhysicsCast);
  static readonly WorldCast = new RaycastParams(WorldCast);
  static readonly ViewGeometry = new RaycastParams(ViewCast);
  static readonly PhysicsGeometry = new RaycastParams(PhysicsCast);

  readonly maxDistance: number;

  /** A missing distance, or 0, means no limit. */
  constructor(
    readonly type: number,
    maxDistance?: number | null,
  ) {
    this.maxDistance = maxDistance || Number.POSITIVE_INFINITY;
  }
}
