import { expect, test } from 'vitest';
import { Box3, GLTFModelComponent, Matrix4, Scene, Transform, Vector3 } from '#/runtime';
import { CropBoxVisualPresentation } from './CropBoxVisualPresentation';

const MODEL_BOUNDS = {
  corner: new Box3(new Vector3(0, -1, 0), new Vector3(1, 0, 1)),
  edge: new Box3(new Vector3(-0.5, -1, 0), new Vector3(0.5, 0, 1)),
};

test.each([
  [[2, 2, 2], 0.32, 0.02],
  [[10, 1, 1], 0.4, 0.01],
  [[1, 1, 100], 0.4, 0.01],
])(
  'in a box of %j, corners and edges point inward and keep their proportions',
  (extents, cornerSize, thickness) => {
    const scene = new Scene();
    const scale = new Vector3().fromArray(extents);
    new CropBoxVisualPresentation(scene).updateVisual(Transform.fromScale(scale));
    const box = new Box3().setFromCenterAndSize(new Vector3(), scale).expandByScalar(1e-6);
    const sizes = { corner: [] as number[], edge: [] as number[] };
    scene.forEachWithComponent(GLTFModelComponent, (entity, model) => {
      const kind = String(model.state().uri).includes('corner') ? 'corner' : 'edge';
      const bounds = MODEL_BOUNDS[kind]
        .clone()
        .applyMatrix4(entity.transform().getWorldMatrix(new Matrix4()));
      expect(box.containsBox(bounds)).toBe(true);
      sizes[kind].push(
        ...bounds
          .getSize(new Vector3())
          .toArray()
          .map((size) => Number(size.toFixed(4))),
      );
    });
    expect(sizes.corner).toEqual(Array(24).fill(cornerSize));
    expect(sizes.edge.filter((size) => size !== thickness).sort()).toEqual(
      extents.flatMap((extent) => Array(4).fill(extent)).sort(),
    );
  },
);
