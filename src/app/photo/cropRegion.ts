import type { ImageSize } from '#/platform/images/types';

/** A square region of an image, in image pixels. */
export interface CropRegion {
  x: number;
  y: number;
  side: number;
}

/** The touch midpoint in crop frame units: (0, 0) is the top left corner, (1, 1) the bottom right. */
export interface PinchState {
  x: number;
  y: number;
  /** The distance between two fingers, 0 for one. */
  spread: number;
}

const MAX_ZOOM = 8;

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value));

export function centeredRegion({ width, height }: ImageSize): CropRegion {
  const side = Math.min(width, height);
  return { x: (width - side) / 2, y: (height - side) / 2, side };
}

/** Pans and zooms so that the pixel under `from` ends up under `to`, without leaving the image. */
export function moveRegion(
  image: ImageSize,
  start: CropRegion,
  from: PinchState,
  to: PinchState,
): CropRegion {
  const largest = Math.min(image.width, image.height);
  const zoom = from.spread && to.spread ? to.spread / from.spread : 1;
  const side = clamp(start.side / zoom, largest / MAX_ZOOM, largest);
  return {
    x: clamp(start.x + from.x * start.side - to.x * side, 0, image.width - side),
    y: clamp(start.y + from.y * start.side - to.y * side, 0, image.height - side),
    side,
  };
}

export const zoomRegion = (image: ImageSize, region: CropRegion, factor: number): CropRegion =>
  moveRegion(image, region, { x: 0.5, y: 0.5, spread: 1 }, { x: 0.5, y: 0.5, spread: factor });
