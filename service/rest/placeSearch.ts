import { json } from '../http/HttpResponse';
import type { RouteContext, Routes } from '../http/Router';
import { containsPattern } from '../store/containsPattern';
import type { PlaceRow } from '../store/rows';
import type { Store } from '../store/Store';

const MAX_RESULTS = 10;

interface LatLng {
  latitude: number;
  longitude: number;
}

/** Formats a place as a place-details result. */
const detailsOf = ({ id, name, latitude, longitude, address, city, state }: PlaceRow) => ({
  place_id: id,
  name,
  formatted_address: address ?? [name, city, state].filter(Boolean).join(', '),
  geometry: { location: { lat: latitude, lng: longitude } },
  address_components: [
    { long_name: city, short_name: city, types: ['locality', 'political'] },
    { long_name: state, short_name: state, types: ['administrative_area_level_1', 'political'] },
  ].filter(({ long_name }) => long_name),
});

function positionOf({ searchParams }: URL): LatLng | undefined {
  const [latitude, longitude] = ['latitude', 'longitude'].map((name) =>
    Number(searchParams.get(name) || Number.NaN),
  );
  const isValid = Math.abs(latitude ?? Number.NaN) <= 90 && Math.abs(longitude ?? Number.NaN) <= 180;
  return isValid ? ({ latitude, longitude } as LatLng) : undefined;
}

/** Squared equirectangular distance, which is good enough for sorting. */
const LONGITUDE_GAP = 'min(abs(longitude - :longitude), 360 - abs(longitude - :longitude)) * :scale';
const DISTANCE = `(latitude - :latitude) * (latitude - :latitude) + ${LONGITUDE_GAP} * ${LONGITUDE_GAP}`;

/** Searches the places that public spaces use, and offers the search text as a new place at the user's position. */
export function placeSearchRoutes(store: Store): Routes {
  function find(text: string, position: LatLng | undefined): PlaceRow[] {
    const order = position ? DISTANCE : 'instr(lower(name), lower(:text)) != 1';
    const params = position ? { ...position, scale: Math.cos((position.latitude * Math.PI) / 180) } : {};
    return store.all<PlaceRow>(
      `SELECT * FROM places WHERE latitude IS NOT NULL AND longitude IS NOT NULL
       AND concat_ws(' ', name, address, city) GLOB :pattern ORDER BY ${order}, name LIMIT ${MAX_RESULTS}`,
      { ...params, text, pattern: containsPattern(text) },
    );
  }

  return {
    'GET /places-search'({ url }: RouteContext) {
      const text = url.searchParams.get('text')?.trim() ?? '';
      const position = positionOf(url);
      const found = text ? find(text, position) : [];
      if (text && position && !found.some(({ name }) => name.toLowerCase() === text.toLowerCase())) {
        const id = `named-${Buffer.from(`${text}@${position.latitude.toFixed(3)},${position.longitude.toFixed(3)}`).toString('base64url')}`;
        found.splice(MAX_RESULTS - 1);
        found.push({ id, name: text, ...position, address: null, city: null, state: null });
      }
      return json({ results: found.map(detailsOf) });
    },

    'GET /places-search/near': ({ url }: RouteContext) => {
      const position = positionOf(url);
      return json({ results: position ? find('', position).map(detailsOf) : [] });
    },
  };
}
