import { type InputEmitter, type SpaceCtx, Transform } from '#/runtime';
import { ThreeMeshRayCaster } from './ThreeMeshRayCaster';

/** Creates a caster for a space's collision mesh that follows its crop. Resolves to null without a mesh. */
export async function createThreeMeshRaycaster(
  inputEmitter: InputEmitter,
  space: SpaceCtx | null | undefined,
): Promise<ThreeMeshRayCaster | null> {
  if (!space) return null;
  const caster = new ThreeMeshRayCaster(inputEmitter);
  const [geometry] = await space.getCollisionGeometry().catch((error) => {
    caster.removeInputHandlers();
    throw error;
  });
  if (!geometry) {
    caster.removeInputHandlers();
    return null;
  }
  caster.setMeshFromGeometry(geometry);
  followCrop(caster, space);
  return caster;
}

/** Some spaces cannot be cropped. */
function followCrop(caster: ThreeMeshRayCaster, space: SpaceCtx): void {
  if (
    !space.hasCropTransform ||
    !space.getCropTransform ||
    !space.onCropUpdate ||
    !space.hasRemixParentCropTransform ||
    !space.getRemixParentCropTransform
  ) {
    return;
  }
  if (space.hasCropTransform()) caster.setCropTransform(space.getCropTransform(new Transform()));
  if (space.hasRemixParentCropTransform()) {
    caster.setRemixParentCropTransform(space.getRemixParentCropTransform(new Transform()));
  }
  space.onCropUpdate((transform) => caster.setCropTransform(transform));
}
