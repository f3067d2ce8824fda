/** What a cast looks for; the values are combined. */
export const GenericCasterRaycastTypes = Object.freeze({
  /** Surfaces of the real world, as AR sees them. Their hits come later. */
  WorldCast: 1,
  /** Objects that the view draws. */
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

  /** Without a distance, and with 0, there is no limit. */
  constructor(
    readonly type: number,
    maxDistance?: number | null,
  ) {
    this.maxDistance = maxDistance || Number.POSITIVE_INFINITY;
  }
}
