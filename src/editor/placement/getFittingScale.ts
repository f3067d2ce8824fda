import { type Box3, type Camera, Vector3 } from '#/runtime';

const size = new Vector3();
const toCamera = new Vector3();
const backward = new Vector3();

/** Returns the scale at which something fills a share of the view's width or height, whichever it reaches first. */
export function getFittingScale(bounds: Box3, position: Vector3, camera: Camera, share: number): number {
  const { x, y } = bounds.getSize(size);
  const depth = camera.getPosition(toCamera).sub(position).dot(camera.getForward(backward).negate());
  const [xScale = 1, , , , , yScale = 1] = camera.getProjectionMatrix().elements;
  return (2 * share * depth) / Math.max(x * xScale, y * yScale);
}
