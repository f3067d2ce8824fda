/*
 * Draws the corners, edges and faces of a crop box, each through a CropVisualEntity, and
 * recolours, resizes or reveals them as the selection and the box's extents change. The three
 * kinds meet the box's scale differently: a corner hangs below a node that cancels it, an edge
 * copies a node's world transform without being its child, and a face simply stretches with it.
 * Two scratch objects are shared by all instances.
 */
import {
  GLTFModelComponent,
  PlaneGeometryComponent,
  type Scene,
  Transform,
  type TransformComponent,
  Vector3,
} from '#/runtime';
import { CropConstants } from './CropConstants';
import { CropVisualEntity, createCropNode } from './CropVisualEntity';

/**
 * Refilled before each use, so nothing may be kept in either between calls.
 */
const scale = new Vector3();
const placement = new Transform();

/** A corner, an edge or a face of the crop box. */
export abstract class CropVisual {
  /**
   * Set by edges, for their thickness, and by faces, for their visibility. Corners leave it false.
   */
  protected isSelected = false;

  protected constructor(protected readonly visual: CropVisualEntity) {}

  abstract select(areAllSidesSelected: boolean): void;
  abstract deselect(): void;

  /** Adapts to the box's extents. */
  updateVisual(_boxScale: Vector3): void {}

  show(): void {
    this.visual.setVisible(true);
  }

  hide(): void {
    this.visual.setVisible(false);
  }

  makeReadyToShow(): void {
    this.visual.makeReadyToShow();
  }
}

export class CropVisualCorner extends CropVisual {
  /** Unrotated, so that its scale cancels the box's along the box's own axes. */
  private readonly node: TransformComponent;

  /**
   * The position goes to the node and the rotation to the visual below it, so the node's axes stay
   * those of the box. The node is made before super because super needs it.
   */
  constructor(scene: Scene, { position, quaternion }: Transform, base: TransformComponent) {
    const node = createCropNode(scene, 'Crop Visual Corner', Transform.fromPosition(position), base);
    super(new CropVisualEntity(scene, Transform.fromQuaternion(quaternion), node));
    this.node = node;
    this.visual.entity().attach(new GLTFModelComponent({ uri: CropConstants.CROP_VISUAL_CORNER_GLTF_URL }));
  }

  select(): void {
    this.visual.setBaseColor(CropConstants.CROP_VISUAL_CORNER_COLOR_SELECTED);
  }

  deselect(): void {
    this.visual.setBaseColor(CropConstants.CROP_VISUAL_CORNER_COLOR_DESELECTED);
  }

  override updateVisual(boxScale: Vector3): void {
    const {
      CROP_VISUAL_CORNER_COVERAGE_MIN: min,
      CROP_VISUAL_CORNER_COVERAGE_MAX: max,
      CROP_VISUAL_CORNER_COVERAGE_MAX_ASPECT_RATIO: maxRatio,
    } = CropConstants;
    const { x, y, z } = boxScale;
    const smallest = Math.min(x, y, z);
    const ratio = Math.min(Math.max(x, y, z) / smallest, maxRatio);
    // If min were 0.1, max 0.3 and maxRatio 4, a box of 1 by 2 by 8 would have its ratio of 8
    // capped at 4, giving a size of 0.3 and a node scale of 0.3, 0.15 and 0.0375. The box's scale
    // turns that back into 0.3 on each axis. Every extent must be above zero, as they are divisors
    // here.
    const size = smallest * (min + ((max - min) * ratio) / maxRatio);
    this.node.setScale(scale.setScalar(size).divide(boxScale));
  }
}

export class CropVisualEdge extends CropVisual {
  /** Follows the box. The visual is not its child, or the box's scale would distort its thickness. */
  private readonly node: TransformComponent;
  private thicknessBase = 1;

  constructor(scene: Scene, transform: Transform, base: TransformComponent) {
    super(new CropVisualEntity(scene));
    this.node = createCropNode(scene, 'Crop Visual Edge', transform, base);
    this.visual.entity().attach(new GLTFModelComponent({ uri: CropConstants.CROP_VISUAL_EDGE_GLTF_URL }));
    this.visual.setMaterial({ doubleSided: true, opacity: CropConstants.CROP_VISUAL_EDGE_OPACITY });
    // Comes last because it ends in place(), which reads the node.
    this.deselect();
  }

  select(): void {
    this.isSelected = true;
    this.visual.setMaterial({ baseColor: CropConstants.CROP_VISUAL_EDGE_COLOR_SELECTED, transparent: false });
    this.place();
  }

  deselect(): void {
    this.isSelected = false;
    this.visual.setMaterial({
      baseColor: CropConstants.CROP_VISUAL_EDGE_COLOR_DESELECTED,
      transparent: true,
    });
    this.place();
  }

  override updateVisual({ x, y, z }: Vector3): void {
    this.thicknessBase = Math.min(x, y, z);
    this.place();
  }

  /**
   * Nothing else moves the visual, so after the box has moved or turned, the edge stays behind
   * until updateVisual, select or deselect runs.
   */
  private place(): void {
    const { CROP_VISUAL_EDGE_SCALE_SELECTED, CROP_VISUAL_EDGE_SCALE_DESELECTED } = CropConstants;
    const thickness =
      this.thicknessBase *
      (this.isSelected ? CROP_VISUAL_EDGE_SCALE_SELECTED : CROP_VISUAL_EDGE_SCALE_DESELECTED);
    // The edge runs along its local x axis, so x keeps the world length while y and z are
    // overwritten with the thickness.
    this.node.getWorldTransform(placement).scale.setY(thickness).setZ(thickness);
    this.visual.transform().setTransform(placement);
  }
}

/** Visible only while selected. */
export class CropVisualFace extends CropVisual {
  constructor(scene: Scene, transform: Transform, base: TransformComponent) {
    super(new CropVisualEntity(scene, transform, base));
    this.visual
      .entity()
      .attach(new PlaneGeometryComponent({ width: 1, height: 1, widthSegments: 1, heightSegments: 1 }));
    this.visual.setMaterial({
      map: CropConstants.CROP_VISUAL_FACE_MAP_URL,
      transparent: true,
      opacity: CropConstants.CROP_VISUAL_FACE_OPACITY,
    });
  }

  select(areAllSidesSelected: boolean): void {
    this.isSelected = true;
    // A single face must be seen from behind, but the back faces of the whole box would only clutter it.
    this.visual.setDoubleSided(!areAllSidesSelected);
    this.show();
  }

  deselect(): void {
    this.isSelected = false;
    this.visual.setDoubleSided(false);
    this.hide();
  }

  /**
   * Showing the whole box leaves unselected faces hidden. This is also why select() sets the flag
   * before it calls show().
   */
  override show(): void {
    this.visual.setVisible(this.isSelected);
  }
}
