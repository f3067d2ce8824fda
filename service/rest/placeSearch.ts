import { json } from '../http/Reply';
import type { Call, Routes } from '../http/Router';
import { findByText } from '../store/findByText';
import type { PlaceRow } from '../store/rows';
import type { Store } from '../store/Store';

const MOST_RESULTS = 10;

interface Spot {
  latitude: number;
  longitude: number;
}

/** A place in the form in which place searches answer its details. */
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

function spotOf({ searchParams }: URL): Spot | undefined {
  const [latitude, longitude] = ['latitude', 'longitude'].map((name) =>
    Number(searchParams.get(name) || Number.NaN),
  );
  const isSpot = Math.abs(latitude ?? Number.NaN) <= 90 && Math.abs(longitude ?? Number.NaN) <= 180;
  return isSpot ? ({ latitude, longitude } as Spot) : undefined;
}

/** Near enough to tell which of two places is closer. */
function distance(from: Spot, { latitude, longitude }: PlaceRow): number {
  const across =
    ((((longitude ?? 0) - from.longitude + 540) % 360) - 180) * Math.cos((from.latitude * Math.PI) / 180);
  return Math.hypot((latitude ?? 0) - from.latitude, across);
}

/** Finds the places that spaces have been put to, and lets a person name a new one where they stand. */
export function placeSearchRoutes(store: Store): Routes {
  function find(text: string, spot: Spot | undefined): PlaceRow[] {
    const found = store.all<PlaceRow>(
      `SELECT * FROM places WHERE latitude IS NOT NULL AND longitude IS NOT NULL
       AND id IN (SELECT value FROM json_each(:ids)) ORDER BY instr(lower(name), lower(:text)) != 1, name`,
      { text, ids: findByText(store, 'places', ['name', 'address', 'city'], text) },
    );
    if (spot) found.sort((one, other) => distance(spot, one) - distance(spot, other));
    return found.slice(0, MOST_RESULTS);
  }

  return {
    'GET /places-search'({ url }: Call) {
      const text = url.searchParams.get('text')?.trim() ?? '';
      const spot = spotOf(url);
      const found = text ? find(text, spot) : [];
      if (text && spot && !found.some(({ name }) => name.toLowerCase() === text.toLowerCase())) {
        const id = `named-${Buffer.from(`${text}@${spot.latitude.toFixed(3)},${spot.longitude.toFixed(3)}`).toString('base64url')}`;
        found.splice(MOST_RESULTS - 1);
        found.push({ id, name: text, ...spot, address: null, city: null, state: null });
      }
      return json({ results: found.map(detailsOf) });
    },

    'GET /places-search/near': ({ url }: Call) => {
      const spot = spotOf(url);
      return json({ results: spot ? find('', spot).map(detailsOf) : [] });
    },
  };
}
