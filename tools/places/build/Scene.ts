import type { Lighting } from './light';
import type { Model, Point } from './Model';

/** A camera move: points along its way and the points it looks at meanwhile. */
export interface Shot {
  path: Point[];
  look: Point[];
  /** A CSS filter applied to each frame. */
  filter?: string;
}

/** A sample place: how it is built, lit and shown. */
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
