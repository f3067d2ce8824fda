export interface Position {
  latitude: number;
  longitude: number;
}

export interface Geolocation {
  /** Where the device is. Never asks the user; fails when it may not know, or does not within a few seconds. */
  getCurrentPosition(): Promise<Position>;
}
