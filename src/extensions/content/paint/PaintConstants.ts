/** Lengths are in metres. */
export const PaintConstants = {
  /** Over this length a stroke narrows to a closed tip at each end. */
  END_CAP_LENGTH: 0.02,
  /** The radius of a tube and of a dot close to the camera. */
  THICKNESS: 0.00375,
  /** The radius of those farther away, as a share of their distance from the camera. */
  THICKNESS_PER_DISTANCE: 0.01,
  /** How far from the camera a stroke can be. */
  MAX_DISTANCE: 10,
  NUM_POSITIONS_TO_AVERAGE: 2,
  MAX_DIST_BEFORE_NEW_SUB_POSITION: 0.001,
  MIN_SUB_POINTS_BEFORE_NEW_SEGMENT: 4,
  MAX_SUB_POINTS_PER_SEGMENT: 20,
  /** The summed squared deviation of the pointer's path from the current segment that starts a new one. */
  CURVATURE_ACCUM_DIFF_THRESHOLD: 1e-4,
} as const;
