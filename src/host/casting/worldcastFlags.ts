/** The result types of a world cast. Flags are combined for a cast; each hit has exactly one. */
export const WorldcastFlags = {
  FeaturePoint: 1,
  EstimatedHorizontalPlane: 2,
  EstimatedVerticalPlane: 4,
  ExistingPlane: 8,
  ExistingPlaneUsingExtent: 16,
  ExistingPlaneUsingGeometry: 32,
} as const;
