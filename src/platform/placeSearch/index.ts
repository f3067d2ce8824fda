import { withTimeout } from '../withTimeout';
import type { PlaceDetails, PlaceSearch } from './types';

const TIMEOUT_MS = 15_000;

export const placeSearch: PlaceSearch = {
  async find({ url, key, text, language, types, location, radius }, signal) {
    const query = new URLSearchParams({ text, language, types, radius: String(radius) });
    if (key) query.set('key', key);
    if (location) {
      query.set('latitude', String(location[0]));
      query.set('longitude', String(location[1]));
    }
    const response = await withTimeout(fetch(`${url}?${query}`, { signal }), TIMEOUT_MS);
    if (!response.ok) throw new Error(`The place search failed with status ${response.status}`);
    const { results } = (await response.json()) as { results?: PlaceDetails[] };
    return results ?? [];
  },
};
