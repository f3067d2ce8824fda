import { Box3, type BufferGeometry, Matrix4, Vector3 } from 'three';
import { CROP_HALF_EXTENT } from '#/renderer/cropExtent';
import type { CropUniforms } from '#/renderer/placeMaterial';
import { type SpaceCtx, Transform } from '#/runtime';

const UNIT_CUBE = new Box3(new Vector3(-0.5, -0.5, -0.5), new Vector3(0.5, 0.5, 0.5));
const point = new Vector3();

/** Maps every point to the centre of the unit cube. */
const uncropped = () => new Matrix4().makeScale(0, 0, 0);

/** Follows the crop of a space, and the crop of the space that it remixes. */
export class Crop {
  readonly uniforms: CropUniforms = {
    toCrop: { value: uncropped() },
    toParentCrop: { value: uncropped() },
    showsCutAway: { value: false },
  };

  constructor(space: SpaceCtx, onChange: () => void) {
    const { toCrop, toParentCrop, showsCutAway } = this.uniforms;
    if (space.hasCropTransform?.())
      space.getCropTransform?.(new Transform()).getMatrix(toCrop.value).invert();
    if (space.hasRemixParentCropTransform?.()) {
      space.getRemixParentCropTransform?.(new Transform()).getMatrix(toParentCrop.value).invert();
    }
    space.onCropUpdate?.((transform) => {
      const next = transform.getMatrix(new Matrix4()).invert();
      if (next.equals(toCrop.value)) return;
      toCrop.value = next;
      onChange();
    });
    space.onCropVisibilityChanged?.((isVisible) => {
      showsCutAway.value = isVisible;
      onChange();
    });
  }

  contains(position: Vector3): boolean {
    const { toCrop, toParentCrop } = this.uniforms;
    return isInUnitCube(position, toCrop.value) && isInUnitCube(position, toParentCrop.value);
  }

  /**
   * Returns the bounds of what the crop leaves of a mesh, or of the whole mesh if that is nothing. A large triangle may
   * cross the crop without a vertex inside.
   */
  boundsOf(geometry: BufferGeometry): Box3 {
    const { toCrop, toParentCrop } = this.uniforms;
    const positions = geometry.getAttribute('position');
    const whole = new Box3().setFromArray(positions.array);
    const box = whole.clone();
    for (const { value } of [toCrop, toParentCrop]) {
      if (value.determinant() !== 0) box.intersect(UNIT_CUBE.clone().applyMatrix4(value.clone().invert()));
    }
    const bounds = new Box3();
    const triangle = new Box3();
    for (const [i, vertex] of (geometry.index?.array ?? []).entries()) {
      triangle.expandByPoint(point.fromBufferAttribute(positions, vertex));
      if (i % 3 < 2) continue;
      bounds.union(triangle.intersect(box));
      triangle.makeEmpty();
    }
    return bounds.isEmpty() ? whole : bounds;
  }
}

function isInUnitCube(position: Vector3, toCube: Matrix4): boolean {
  const { x, y, z } = point.copy(position).applyMatrix4(toCube);
  return Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) <= CROP_HALF_EXTENT;
}
