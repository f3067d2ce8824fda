/** A place that comes with the service. File names are relative to the place's folder. */
export interface SamplePlace {
  /** The name of its folder and of its part of the address. */
  name: string;
  title: string;
  /** Files by the names under which the app asks for them: "low-poly-mesh", "lod-gltf-comp-0", … */
  attachments: Record<string, string>;
  sky: string;
  /** Where the camera stood, in scene coordinates. */
  frames: Array<{ x: number; y: number; z: number }>;
  /** Pictures of spots from which the place can be recognised. */
  anchorPreviews: string[];
  trailer: string;
  thumbnail: string;
}
