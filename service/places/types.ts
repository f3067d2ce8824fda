export interface Spot {
  x: number;
  y: number;
  z: number;
}

export interface View {
  position: Spot;
  target: Spot;
}

/** The contents of a sample place's `place.json`. Meters, y up, floor at y = 0. */
export interface PlaceInfo {
  /** The folder's name. */
  name: string;
  title: string;
  mapID: string;
  /** The initial camera. */
  start: View;
  /** Camera positions along a walk through the place, at eye height. */
  frames: Spot[];
  anchors: { id: string; file: string; view: View }[];
  /** Playback ids of its trailers. */
  trailers: string[];
}
