import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { type Entity, Vector3 } from '#/runtime';
import { ManipulationMediator, type ScreenPoint, type Touches } from '../ManipulationMediator';
import type { FilterGestureContainer } from './FilterGestureContainer';

/** Raises and lowers the ground plane with the primary mouse button or two fingers, while it is visible. */
export class PlaneManipulator {
  private readonly mediator: ManipulationMediator;
  private readonly translation = new Vector3();
  private plane: Entity | null = null;
  /** The ground's height when the current drag began, or null between drags. */
  private startHeight: number | null = null;

  constructor(
    private readonly gestures: FilterGestureContainer,
    private readonly api: ExtensionAPI,
    private readonly extension: { isGroundVisible(): boolean },
  ) {
    this.mediator = new ManipulationMediator(api.viewUtils);
    gestures.twoTouchDragSelect.onTouchDrag(this._onTwoTouchDrag);
    gestures.twoTouchDragSelect.onTouchDragEnd(this.endDrag);
    gestures.pointerDragSelect.onPointerDrag(this._onPointerDrag);
    gestures.pointerDragSelect.onPointerDragEnd(this.endDrag);
  }

  setPlane(entity: Entity | null): void {
    this.plane = entity;
  }

  /** Gives the camera controls back if a drag is in progress. */
  readonly endDrag = (): void => {
    if (this.startHeight === null) return;
    if (this.position().y !== this.startHeight) this.api.space.makeRepublishable();
    this.startHeight = null;
    this.mediator.setCursor();
    this.api.viewUtils.enableControls();
  };

  private readonly _onPointerDrag = (current: ScreenPoint, previous: ScreenPoint): void => {
    if (!this.canDrag()) return;
    const camera = this.gestures.latestCamera();
    this.lift(
      this.mediator.getDragVerticalTranslateBy(current, previous, camera, this.position(), this.translation)
        .y,
    );
  };

  private readonly _onTwoTouchDrag = (current: Touches, previous: Touches): void => {
    if (!this.canDrag()) return;
    const camera = this.gestures.latestCamera();
    this.lift(
      this.mediator.getTwoTouchDragVerticalTranslationBy(
        current,
        previous,
        camera,
        this.position(),
        this.translation,
      ).y,
    );
  };

  private lift(distance: number): void {
    if (this.startHeight === null) {
      this.startHeight = this.position().y;
      this.api.ownership.requestOwnership(this.plane);
      this.api.viewUtils.disableControls();
    }
    if (this.plane) this.plane.transform().getMutableState().transform.position.y += distance;
  }

  /** With the ground hidden, a drag only moves the camera. */
  private canDrag(): boolean {
    return this.plane !== null && this.extension.isGroundVisible();
  }

  private position(): Vector3 {
    if (!this.plane) throw new Error('Please ensure the plane exists first');
    return this.plane.transform().state().transform.position;
  }
}
