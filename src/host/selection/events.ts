import type { Entity, EntityID, Vector2, Vector3 } from '#/runtime';
import { makeAction } from '#/runtime';

/** @public */
export function makeEvent<Name extends string>(name: Name): Name {
  return name;
}

/** Events about the adapter itself. */
export const ObjectSelectionStatusEvents = {
  ENABLED: makeEvent('OBJECT_SELETION_MANAGER_ENABLED'),
  DISABLED: makeEvent('OBJECT_SELETION_MANAGER_DISABLED'),
} as const;

export const SelectionEvents = {
  /** Mouse only: `HoverPayload`. */
  HOVER_ENTITY_CHANGED: makeEvent('HOVER_ENTITY_CHANGED'),
  /** `SelectionPayload`. */
  SELECTED_ENTITY_CHANGED: makeEvent('SELECTED_ENTITY_CHANGED'),
  /** `FocusMode`. */
  FOCUS_CHANGED: makeEvent('FOCUS_CHANGED'),
  FOCUS_PAUSED: makeEvent('FOCUS_PAUSED'),
  FOCUS_RESUMED: makeEvent('FOCUS_RESUMED'),
} as const;

/** Pointer events carry a `PointerDragPayload`, two-touch events a `TwoTouchDragPayload`. */
export const EntityManipulationEvents = {
  POINTER_DRAG_START: makeEvent('ENTITY_POINTER_DRAG_START'),
  POINTER_DRAG_MOVE: makeEvent('ENTITY_POINTER_DRAG_MOVE'),
  POINTER_DRAG_END: makeEvent('ENTITY_POINTER_DRAG_END'),
  TWO_TOUCH_DRAG_START: makeEvent('ENTITY_TWO_DRAG_START'),
  TWO_TOUCH_DRAG_MOVE: makeEvent('ENTITY_TWO_DRAG_MOVE'),
  TWO_TOUCH_DRAG_END: makeEvent('ENTITY_TWO_DRAG_END'),
} as const;

export const ObjectSelectionActions = {
  /** Removes an entity on every device of the room. */
  REQUEST_DELETE: makeAction('REQUEST_DELETE'),
} as const;

export interface RequestDeletePayload {
  entityID: EntityID;
}

/** What the pointer's gesture controls. */
export type FocusMode =
  /** No gesture, and nothing is selected. */
  | 'UNFOCUSED'
  /** No gesture, and an entity is selected. */
  | 'PASSIVE'
  /** Began outside the selected entity, and may still be a tap. */
  | 'CAMERA_UNSURE'
  /** Began on the selected entity, and may still be a tap. */
  | 'ACTIVE_UNSURE'
  /** Moves the camera. */
  | 'CAMERA'
  /** Moves the selected entity. */
  | 'ACTIVE';

export type InputType = 'TOUCH' | 'MOUSE';

// Coordinates range from -1 to 1, y up. The vectors are reused between events: copy them to keep them.

export interface SelectionPayload {
  selectedEntity: Entity | null;
  inputType: InputType;
  /** Null when no tap changed the selection. */
  pointerPosition: Vector2 | null;
}

export interface HoverPayload {
  hoverEntity: Entity | null;
  selectedEntity: Entity | null;
  /** Whether the entity under the mouse cannot be selected. */
  isEntityExcluded: boolean;
}

export interface PointerDragPayload {
  inputType: InputType;
  selectedEntity: Entity | null;
  x: number;
  y: number;
  /** Since the previous event. */
  dx: number;
  dy: number;
  /** The movement up to and including the drag start, which no move event reports. */
  startDx: number;
  startDy: number;
  /** The world point at which the pointer last hit an entity. */
  lastKnownPoint: Vector3;
}

export interface TouchPair {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

export interface TwoTouchDragPayload {
  selectedEntity: Entity | null;
  touches: TouchPair;
  prevTouches: TouchPair;
  lastKnownPoint: Vector3;
}

declare module '#/runtime' {
  interface InputPayloads {
    HOVER_ENTITY_CHANGED: HoverPayload;
    SELECTED_ENTITY_CHANGED: SelectionPayload;
    FOCUS_CHANGED: FocusMode;
    ENTITY_POINTER_DRAG_START: PointerDragPayload;
    ENTITY_POINTER_DRAG_MOVE: PointerDragPayload;
    ENTITY_POINTER_DRAG_END: PointerDragPayload;
    ENTITY_TWO_DRAG_START: TwoTouchDragPayload;
    ENTITY_TWO_DRAG_MOVE: TwoTouchDragPayload;
    ENTITY_TWO_DRAG_END: TwoTouchDragPayload;
  }

  interface ActionPayloads {
    REQUEST_DELETE: RequestDeletePayload;
  }
}
