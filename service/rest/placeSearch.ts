import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import { findByText } from '../store/findByText';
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

/** Equirectangular approximation, good enough for sorting. */
function distance(from: LatLng, { latitude, longitude }: PlaceRow): number {
  const across =
    ((((longitude ?? 0) - from.longitude + 540) % 360) - 180) * Math.cos((from.latitude * Math.PI) / 180);
  return Math.hypot((latitude ?? 0) - from.latitude, across);
}

/** Searches the places that spaces use, and offers the search text as a new place at the user's position. */
export function placeSearchRoutes(store: Store): Routes {
  function find(text: string, position: LatLng | undefined): PlaceRow[] {
    const found = store.all<PlaceRow>(
      `SELECT * FROM places WHERE latitude IS NOT NULL AND longitude IS NOT NULL
       AND id IN (SELECT value FROM json_each(:ids)) ORDER BY instr(lower(name), lower(:text)) != 1, name`,
      { text, ids: findByText(store, 'places', ['name', 'address', 'city'], text) },
    );
    if (position) found.sort((one, other) => distance(position, one) - distance(position, other));
    return found.slice(0, MAX_RESULTS);
  }

  return {
    'GET /places-search'({ url }: Call) {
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

    'GET /places-search/near': ({ url }: Call) => {
      const position = positionOf(url);
      return json({ results: position ? find('', position).map(detailsOf) : [] });
    },
  };
}
