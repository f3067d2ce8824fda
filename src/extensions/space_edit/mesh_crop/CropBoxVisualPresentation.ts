import { AxisEnum, rotateBy } from '#/host/manipulation/rotations';
import { nonNull, type Scene, Transform, type TransformComponent, Vector3 } from '#/runtime';
import { CropConstants } from './CropConstants';
import { createCropNode } from './CropVisualEntity';
import { type CropVisual, CropVisualCorner, CropVisualEdge, CropVisualFace } from './cropVisuals';

// Angles in these tables are in quarter turns. They assume a corner model with arms along +x, -y and +z, and an edge
// model that lies along x.

const CORNERS = [
  [-0.5, 0.5, 0.5, 1, 0],
  [0.5, 0.5, 0.5, 2, 0],
  [0.5, 0.5, -0.5, -1, 0],
  [-0.5, 0.5, -0.5, 0, 0],
  [-0.5, -0.5, 0.5, 0, 2],
  [0.5, -0.5, 0.5, 1, 2],
  [0.5, -0.5, -0.5, 2, 2],
  [-0.5, -0.5, -0.5, -1, 2],
] satisfies [x: number, y: number, z: number, yaw: number, pitch: number][];

type Angles = [yaw: number, pitch: number, roll: number];

const EDGES: { corners: number[]; angles: Angles }[] = [
  { corners: [0, 1], angles: [2, 0, 0] },
  { corners: [1, 2], angles: [-1, 0, 0] },
  { corners: [2, 3], angles: [0, 0, 0] },
  { corners: [3, 0], angles: [1, 0, 0] },
  { corners: [1, 5], angles: [-1, 0, 1] },
  { corners: [2, 6], angles: [0, 0, 1] },
  { corners: [3, 7], angles: [1, 0, 1] },
  { corners: [0, 4], angles: [2, 0, 1] },
  { corners: [4, 5], angles: [0, 2, 0] },
  { corners: [5, 6], angles: [1, 2, 0] },
  { corners: [6, 7], angles: [2, 2, 0] },
  { corners: [7, 4], angles: [-1, 2, 0] },
];

/** The top, +z, +x, -z, -x and the bottom, with the indices that `CropBox` gives the same faces. */
export const VISUAL_SIDES: {
  corners: number[];
  angles: Angles;
  directionIndex: number;
  sideIndex: number;
}[] = [
  { corners: [0, 1, 2, 3], angles: [-1, -1, 0], directionIndex: 2, sideIndex: 2 },
  { corners: [0, 1, 4, 5], angles: [0, 0, -1], directionIndex: 3, sideIndex: 4 },
  { corners: [1, 2, 5, 6], angles: [1, 0, 0], directionIndex: 1, sideIndex: 0 },
  { corners: [2, 3, 6, 7], angles: [2, 0, 2], directionIndex: 3, sideIndex: 5 },
  { corners: [0, 3, 4, 7], angles: [-1, 0, 1], directionIndex: 1, sideIndex: 1 },
  { corners: [4, 5, 6, 7], angles: [2, 1, 0], directionIndex: 2, sideIndex: 3 },
];

const QUARTER_TURN = Math.PI / 2;

function createTransform(position: Vector3, [yaw, pitch, roll]: Angles): Transform {
  const transform = Transform.fromPosition(position);
  rotateBy(AxisEnum.up, yaw * QUARTER_TURN, transform.quaternion);
  rotateBy(AxisEnum.right, pitch * QUARTER_TURN, transform.quaternion);
  rotateBy(AxisEnum.forward, roll * QUARTER_TURN, transform.quaternion);
  return transform;
}

function centerOf(corners: number[]): Vector3 {
  const sum = new Vector3();
  for (const corner of corners) sum.add(new Vector3().fromArray(nonNull(CORNERS[corner])));
  return sum.divideScalar(corners.length);
}

function createCornerTransform(x: number, y: number, z: number, yaw: number, pitch: number): Transform {
  return createTransform(new Vector3(x, y, z), [yaw, pitch, 0]);
}

function createEdgeTransform(corners: number[], angles: Angles): Transform {
  return createTransform(
    centerOf(corners).multiplyScalar(CropConstants.CROP_VISUAL_EDGE_Z_FIGHT_FIX_AMOUNT),
    angles,
  );
}

function createFaceTransform(corners: number[], angles: Angles): Transform {
  const inset = CropConstants.CROP_VISUAL_FACE_Z_FIGHT_FIX_AMOUNT;
  const transform = createTransform(centerOf(corners).multiplyScalar(inset), angles);
  transform.scale.setScalar(inset);
  return transform;
}

/** Draws the crop box with local entities: its corners, its edges and the faces of the highlighted sides. */
export class CropBoxVisualPresentation {
  private readonly base: TransformComponent;
  private readonly visuals: CropVisual[];
  /** Each side's face with the four edges and four corners around it. */
  private readonly sides: CropVisual[][];

  constructor(scene: Scene) {
    const base = createCropNode(scene, 'Mesh Crop Base');
    const corners = CORNERS.map(
      (corner) => new CropVisualCorner(scene, createCornerTransform(...corner), base),
    );
    const edges = EDGES.map(
      (edge) => new CropVisualEdge(scene, createEdgeTransform(edge.corners, edge.angles), base),
    );
    const faces = VISUAL_SIDES.map(
      (side) => new CropVisualFace(scene, createFaceTransform(side.corners, side.angles), base),
    );
    this.base = base;
    this.visuals = [...corners, ...faces, ...edges];
    this.sides = VISUAL_SIDES.map((side, i) => {
      const isOnSide = (corner: number) => side.corners.includes(corner);
      return [
        nonNull(faces[i]),
        ...edges.filter((_, edge) => EDGES[edge]?.corners.every(isOnSide)),
        ...corners.filter((_, corner) => isOnSide(corner)),
      ];
    });
  }

  updateVisual(box: Transform): void {
    this.base.setTransform(box);
    for (const visual of this.visuals) visual.updateVisual(box.scale);
  }

  appendSideToSelection(side: number, areAllSidesSelected: boolean): void {
    for (const visual of this.sides[side] ?? []) visual.select(areAllSidesSelected);
  }

  deselectAll(): void {
    for (const visual of this.visuals) visual.deselect();
  }

  show(): void {
    for (const visual of this.visuals) visual.show();
  }

  hide(): void {
    for (const visual of this.visuals) visual.hide();
  }

  makeReadyToShow(): void {
    for (const visual of this.visuals) visual.makeReadyToShow();
  }
}
