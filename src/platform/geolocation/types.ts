export interface Position {
  latitude: number;
  longitude: number;
}

export interface Geolocation {
  /** The current position. Rejects without permission or after a few seconds. */
  getCurrentPosition(): Promise<Position>;
}
