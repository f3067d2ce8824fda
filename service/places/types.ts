export interface Vec3 {
  x: number;
  y: number;
  z: number;
}

export interface View {
  position: Vec3;
  target: Vec3;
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
  frames: Vec3[];
  anchors: { id: string; file: string; view: View }[];
  /** Playback ids of its trailers. */
  trailers: string[];
}
