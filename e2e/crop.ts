import { expect } from 'vitest';
import type { Point, Viewer } from './Viewer';

/** The size of the crop box, or null for a space without a crop. */
export const cropSize = ({ frame }: Viewer) =>
  frame.evaluate(() => {
    const space = window.__viewer.state.session?.spaceCtx;
    const out = window.__viewer.state.session?.harness
      .getViewUpdateInfo()
      .scene?.getMainCamera()
      .transform()
      .state()
      .transform.clone();
    return out && space?.hasCropTransform?.() ? space.getCropTransform?.(out).scale.toArray() : null;
  });

const highlightedFaces = async (viewer: Viewer) =>
  (await viewer.entities('PlaneGeometryComponent')).filter(
    ({ name, isRendered }) => isRendered && name === 'Crop Visual Entity',
  );

const ORIGIN = { x: 0, y: 0 };

/** Selects the crop box, and then its top face. */
export async function selectCropTop(viewer: Viewer): Promise<void> {
  const tapUntil = (point: Point, faceCount: number) =>
    expect
      .poll(
        async () => {
          // A tap that a slow frame stretches into a long press does nothing.
          if ((await highlightedFaces(viewer)).length !== faceCount) await viewer.tap(point);
          await viewer.waitUntilIdle();
          return highlightedFaces(viewer);
        },
        { timeout: 120_000 },
      )
      .toHaveLength(faceCount);
  await tapUntil({ x: 195, y: 420 }, 6);
  const top = (await highlightedFaces(viewer)).find(({ position }) => position.y > 0.4);
  await tapUntil(top?.screen ?? ORIGIN, 1);
}

/** Drags the selected top face down by `pixels`. Resolves to the new size of the box. */
export async function lowerCropTop(viewer: Viewer, pixels: number) {
  const from = (await highlightedFaces(viewer))[0]?.screen ?? ORIGIN;
  await viewer.swipe([[from, { x: from.x, y: from.y + pixels }]]);
  await viewer.waitUntilIdle();
  return cropSize(viewer);
}
