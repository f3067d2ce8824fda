/*
 * Connects an object selection to one entity so that dragging moves it across a horizontal plane.
 * A drag start stores the offset between the entity and the gripped point, and each drag move adds
 * it to the new point. Selection stays off until the first camera arrives, because rays are cast
 * from it.
 */
import { screen } from '#/platform/screen';
import {
  type Camera,
  type Entity,
  HardwareInputs,
  type LayerSimulator,
  type NimbrelAPI,
  Ray,
  raycastPlane,
  setRayFromCamera,
  Vector3,
} from '#/runtime';
import type { Caster } from '../casting/Caster';
import { modifyPositionRelativeToRoot } from '../manipulation/modifyPositionRelativeToRoot';
import {
  EntityManipulationEvents,
  type FocusMode,
  type PointerDragPayload,
  SelectionEvents,
  type SelectionPayload,
} from '../selection/events';
import { ObjectSelectionAdapter } from '../selection/ObjectSelectionAdapter';

const UP = new Vector3(0, 1, 0);

/** Has an entity follow the finger or the mouse over the floor. It is always selected. */
export function letBeDragged(
  entity: Entity,
  api: NimbrelAPI,
  simulator: LayerSimulator,
  caster: Caster,
): void {
  const ray = new Ray();
  const grip = new Vector3();
  const offset = new Vector3();
  let camera: Camera | null = null;

  /** Where the pointer points to, at the height of the entity. */
  const pointAt = ({ x, y }: PointerDragPayload, position: Vector3) => {
    if (camera) setRayFromCamera(ray, camera, { x, y });
    // The last argument starts as position minus offset, the point that gives the current position
    // again once the offset is added.
    return raycastPlane(ray, position, UP, grip.copy(position).sub(offset));
  };

  // The cast holds because the selection is first enabled below, after a camera has been stored.
  const selection = new ObjectSelectionAdapter(
    caster,
    simulator,
    () => camera as Camera,
    () => screen.window(),
  );
  selection.on(SelectionEvents.SELECTED_ENTITY_CHANGED, ({ selectedEntity }: SelectionPayload) => {
    // The comparison keeps setting the selection from triggering itself without end.
    if (selectedEntity !== entity) selection.setSelection(entity);
  });
  selection.on(SelectionEvents.FOCUS_CHANGED, (mode: FocusMode) => {
    // Otherwise the same drag could also move the view.
    if (mode === 'ACTIVE' || mode === 'ACTIVE_UNSURE') api.viewUtils.disableControls();
    else api.viewUtils.enableControls();
  });
  const { POINTER_DRAG_START, POINTER_DRAG_MOVE } = EntityManipulationEvents;
  selection.on(POINTER_DRAG_START, (pointer: PointerDragPayload) =>
    modifyPositionRelativeToRoot(entity.transform(), (position) => {
      // pointAt reads the offset, so that of the previous drag has to go first.
      offset.set(0, 0, 0);
      // Gripped at x = 1.5, an entity at 2 gets an offset of 0.5; dragging to 3 then puts it at
      // 3.5 instead of jumping to the finger.
      offset.subVectors(position, pointAt(pointer, position));
    }),
  );
  selection.on(POINTER_DRAG_MOVE, (pointer: PointerDragPayload) =>
    modifyPositionRelativeToRoot(entity.transform(), (position) => {
      position.copy(pointAt(pointer, position)).add(offset);
    }),
  );
  selection.mount(api, simulator.getScene());
  api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (next: Camera) => {
    camera = next;
    // Later updates just replace the camera, unless the selection has been disabled in between.
    if (selection.isEnabled()) return;
    selection.setEnabled(true);
    selection.setSelection(entity);
  });
}
