import { KeyCodes } from '#/runtime';

export type DragMode = 'horizontal-pan' | 'vertical-pan' | 'uniform-scale' | 'rotate-y';

/** What the mouse is over: nothing, a selectable entity, an excluded one, or the selection. */
export type HoverMode = 'empty' | 'hover' | 'excluded' | 'target';

const HOVER_CURSORS = new Map([
  ['hover', 'pointer'],
  ['excluded', 'no-drop'],
]);

const DRAG_CURSORS = new Map([
  ['horizontal-pan', 'move'],
  ['vertical-pan', 'ns-resize'],
  ['uniform-scale', 'nesw-resize'],
  ['rotate-y', 'ew-resize'],
]);

/** Returns the CSS cursor for the given hover and drag mode. */
export function getCursorType(hoverMode: string, dragMode: string): string {
  return (hoverMode === 'target' ? DRAG_CURSORS.get(dragMode) : HOVER_CURSORS.get(hoverMode)) ?? 'default';
}

/** Returns the drag mode that the held modifier keys select. */
export function getDragMode(pressedKeys: ReadonlySet<number>): DragMode {
  const shift = pressedKeys.has(KeyCodes.SHIFT_LEFT);
  const control = pressedKeys.has(KeyCodes.CTRL_LEFT);
  if (pressedKeys.has(KeyCodes.ALT_LEFT) || (shift && control)) return 'rotate-y';
  if (shift) return 'vertical-pan';
  return control ? 'uniform-scale' : 'horizontal-pan';
}
