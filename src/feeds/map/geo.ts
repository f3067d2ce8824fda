import type { SpaceBase } from '#/data/types';
import type { LngLat, PointCollection, PointFeature } from '#/platform/map/types';

type Located = Pick<SpaceBase, 'location'>;

export const getSpaceCoordinates = ({ location }: Located): LngLat =>
  location ? [location.longitude, location.latitude] : [0, 0];

/** @public */
export const createFeatureCollection = (features: PointFeature[]): PointCollection => ({
  type: 'FeatureCollection',
  features,
});

/** Returns one point per space, each to be drawn with the image `icon`. */
export const convertSpacesToGeoJSON = (
  spaces: readonly Located[],
  { icon }: { icon: string },
): PointCollection =>
  createFeatureCollection(
    spaces.map((space) => ({
      type: 'Feature',
      geometry: { type: 'Point', coordinates: getSpaceCoordinates(space) },
      properties: { icon },
    })),
  );
