/** The geographic location of a sample place. */
export interface PlaceLocation {
  name: string;
  city: string;
  state: string;
  latitude: number;
  longitude: number;
}

export const locations = {
  courtyard: {
    name: 'Lemon Court',
    city: 'Seville',
    state: 'Andalusia',
    latitude: 37.3861,
    longitude: -5.9901,
  },
  gallery: {
    name: 'Skylight Gallery',
    city: 'Copenhagen',
    state: 'Capital Region',
    latitude: 55.6772,
    longitude: 12.5904,
  },
  workshop: {
    name: 'Boatyard Lane',
    city: 'Bristol',
    state: 'England',
    latitude: 51.4478,
    longitude: -2.6094,
  },
  garden: {
    name: 'Maple Garden',
    city: 'Kyoto',
    state: 'Kyoto Prefecture',
    latitude: 35.0268,
    longitude: 135.7942,
  },
  reading_room: {
    name: 'The Reading Room',
    city: 'Edinburgh',
    state: 'Scotland',
    latitude: 55.9481,
    longitude: -3.1912,
  },
  harbour: { name: 'Old Harbour', city: 'Porto', state: 'Norte', latitude: 41.1402, longitude: -8.6144 },
} satisfies Record<string, PlaceLocation>;

export type PlaceName = keyof typeof locations;
