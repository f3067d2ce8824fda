import { Matrix4, Vector3 } from 'three';
import { CROP_HALF_EXTENT } from '#/renderer/cropExtent';
import type { CropUniforms } from '#/renderer/placeMaterial';
import { type SpaceCtx, Transform } from '#/runtime';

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
}

function isInUnitCube(position: Vector3, toCube: Matrix4): boolean {
  const { x, y, z } = point.copy(position).applyMatrix4(toCube);
  return Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) <= CROP_HALF_EXTENT;
}
