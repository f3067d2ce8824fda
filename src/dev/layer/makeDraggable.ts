/*
 * Turns pointer drags into movement of one entity in a horizontal plane. Viewport updates supply
 * the camera, and the first of them also enables selection and selects the entity. While the
 * entity has focus, the view's own controls are switched off so that a drag does not move the
 * camera as well.
 */
import type { Caster } from '#/host/casting/Caster';
import { modifyPositionRelativeToRoot } from '#/host/manipulation/modifyPositionRelativeToRoot';
import {
  EntityManipulationEvents,
  type FocusMode,
  type PointerDragPayload,
  SelectionEvents,
  type SelectionPayload,
} from '#/host/selection/events';
import { ObjectSelectionAdapter } from '#/host/selection/ObjectSelectionAdapter';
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

const UP = new Vector3(0, 1, 0);

/** Lets touch or mouse drag an entity over the floor. It is always selected. */
export function makeDraggable(
  entity: Entity,
  api: NimbrelAPI,
  simulator: LayerSimulator,
  caster: Caster,
): void {
  const ray = new Ray();
  const target = new Vector3();
  let camera: Camera | null = null;

  const followPointer = ({ x, y }: PointerDragPayload) => {
    if (!camera) return;
    setRayFromCamera(ray, camera, { x, y });
    modifyPositionRelativeToRoot(entity.transform(), (position) => {
      // The plane passes through the entity's current position, so a drag changes x and z but not
      // the height. The result goes to target because position is still in use as the plane's
      // point.
      position.copy(raycastPlane(ray, position, UP, target.copy(position)));
    });
  };

  const selection = new ObjectSelectionAdapter(
    caster,
    simulator,
    () => camera as Camera,
    () => screen.window(),
  );
  // Undoes any other selection, including an empty one. The comparison ends the cycle, since
  // selecting the entity changes the selection again.
  selection.on(SelectionEvents.SELECTED_ENTITY_CHANGED, ({ selectedEntity }: SelectionPayload) => {
    if (selectedEntity !== entity) selection.setSelection(entity);
  });
  selection.on(SelectionEvents.FOCUS_CHANGED, (mode: FocusMode) => {
    if (mode === 'ACTIVE' || mode === 'ACTIVE_UNSURE') api.viewUtils.disableControls();
    else api.viewUtils.enableControls();
  });
  selection.on(EntityManipulationEvents.POINTER_DRAG_START, followPointer);
  selection.on(EntityManipulationEvents.POINTER_DRAG_MOVE, followPointer);
  // Mounted after the listeners are in place, so that no early event is missed.
  selection.mount(api, simulator.getScene());
  api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (next: Camera) => {
    camera = next;
    // Selection waits for the first camera because the adapter's camera getter has none to return
    // before that. Later updates only replace the camera.
    if (selection.isEnabled()) return;
    selection.setEnabled(true);
    selection.setSelection(entity);
  });
}
