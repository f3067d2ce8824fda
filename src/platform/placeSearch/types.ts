/** A search result, with the place service's field names. */
export interface PlaceDetails {
  place_id: string;
  name: string;
  formatted_address: string;
  geometry: { location: { lat: number; lng: number } };
  address_components: { long_name: string; short_name: string; types: string[] }[];
}

interface PlaceQuery {
  /** The service URL and API key. */
  url: string;
  key?: string;
  text: string;
  /** Two-letter response language. */
  language: string;
  /** A place type; empty for all types. */
  types: string;
  /** Latitude and longitude. Places within the radius, in metres, come first. */
  location?: readonly [latitude: number, longitude: number];
  radius: number;
}

export interface PlaceSearch {
  find(query: PlaceQuery, signal?: AbortSignal): Promise<PlaceDetails[]>;
}
