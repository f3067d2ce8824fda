export interface Spot {
  x: number;
  y: number;
  z: number;
}

export interface View {
  position: Spot;
  target: Spot;
}

/** What `place.json` tells of a sample place. Metres, y up, the floor at 0. */
export interface PlaceInfo {
  /** The folder's name. */
  name: string;
  title: string;
  mapID: string;
  /** Where a visitor starts and what lies before them. */
  start: View;
  /** Points of a walk through the place, at eye height. */
  frames: Spot[];
  anchors: { id: string; file: string; view: View }[];
  /** Playback ids of its trailers. */
  trailers: string[];
}
