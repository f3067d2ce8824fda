import type { FocusTrapOptions } from './types';

export interface Trap extends FocusTrapOptions {
  element: HTMLElement;
  /** Whether the user has moved or closed it with the keyboard. */
  hasKeyboard?: boolean;
}

export const traps = new Set<Trap>();

/** Returns the trap in front: the last in document order. An open `<dialog>` manages the keyboard itself. */
export function activeTrap(): Trap | undefined {
  if (!traps.size || document.querySelector('dialog[open]')) return undefined;
  return [...traps].reduce((front, trap) =>
    front.element.compareDocumentPosition(trap.element) & Node.DOCUMENT_POSITION_FOLLOWING ? trap : front,
  );
}
