const CYLINDER = { radius: 1, height: 1, radialSegments: 8, heightSegments: 1, openEnded: false };

/** The dimensions of the primitive shapes, in factory argument order. */
export const SHAPES = {
  PLANE: { width: 1, height: 1, widthSegments: 1, heightSegments: 1 },
  BOX: { width: 1, height: 1, depth: 1, widthSegments: 1, heightSegments: 1, depthSegments: 1 },
  SPHERE: { radius: 1, widthSegments: 6, heightSegments: 8 },
  RING: { innerRadius: 0.5, outerRadius: 1, innerSegments: 1, outerSegments: 8 },
  TORUS: { radius: 1, tubeRadius: 0.4, radialSegments: 8, tubularSegments: 6 },
  CYLINDER,
  CONE: CYLINDER,
};

/** Copies an object, overriding its values in key order. Omitted values are kept. */
export function withValues<Fields extends object>(
  fields: Fields,
  values: ReadonlyArray<Fields[keyof Fields] | undefined>,
): Fields {
  const copy = { ...fields };
  (Object.keys(copy) as (keyof Fields)[]).forEach((name, i) => {
    copy[name] = values[i] ?? copy[name];
  });
  return copy;
}
