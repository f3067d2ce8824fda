import type { Lighting } from './light';
import type { Model, Point } from './Model';

/** A camera move: the control points of its position and of its target. */
export interface Shot {
  path: Point[];
  targets: Point[];
  /** A CSS filter applied to each frame. */
  filter?: string;
}

/** A sample place: its geometry, lighting and cameras. */
export interface Scene {
  name: string;
  title: string;
  mapID: string;
  exposure: number;
  lighting: Lighting;
  build(model: Model): void;
  start: { position: Point; target: Point };
  walk: Point[];
  anchors: { position: Point; target: Point }[];
  trailers: Record<string, Shot>;
}
