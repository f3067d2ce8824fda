import { activeTrap, type Trap, traps } from './traps';
import type { Focus } from './types';

const CONTROLS = 'a[href], button, iframe, input, select, textarea, [tabindex]';
const TEXT_FIELDS = 'input, textarea';

/** Scrolling to a view that is still sliding in would shift the whole screen. */
const moveTo = (element: HTMLElement) => element.focus({ preventScroll: true });

const tabStopsOf = (element: HTMLElement) =>
  [...element.querySelectorAll<HTMLElement>(CONTROLS)].filter(
    (control) =>
      control.tabIndex >= 0 &&
      !control.matches(':disabled, [inert] *') &&
      control.getClientRects().length > 0,
  );

function wrapTab(event: KeyboardEvent, element: HTMLElement): void {
  const stops = tabStopsOf(element);
  if (event.shiftKey) stops.reverse();
  const from = document.activeElement;
  if (element.contains(from) && from !== element && from !== stops.at(-1)) return;
  event.preventDefault();
  moveTo(stops[0] ?? element);
}

function onKeyDown(event: KeyboardEvent): void {
  const trap = activeTrap();
  if (!trap || event.isComposing) return;
  // An on-screen keyboard has neither key.
  if (event.key === 'Tab' || event.key === 'Escape') trap.hasKeyboard = true;
  if (event.key === 'Tab') wrapTab(event, trap.element);
  const dismiss = event.key === 'Escape' && trap.getDismiss();
  if (!dismiss) return;
  event.preventDefault();
  // Otherwise the back button's listener would leave the screen as well.
  event.stopImmediatePropagation();
  if (!event.repeat) dismiss();
}

/** Catches a Tab out of an iframe, whose key events this page does not see. */
function onFocusIn({ target }: FocusEvent): void {
  const element = activeTrap()?.element;
  if (!element || !(target instanceof HTMLElement) || element.contains(target)) return;
  if (target.matches(':focus-visible') && !target.matches(TEXT_FIELDS)) moveTo(element);
}

/** After text has been typed, a browser shows the focus even to a user who only touches the screen. */
function hideRing(element: HTMLElement): void {
  element.dataset.ring = 'off';
  element.addEventListener('blur', () => delete element.dataset.ring, { once: true });
}

function release(trap: Trap): void {
  traps.delete(trap);
  if (!traps.size) {
    window.removeEventListener('keydown', onKeyDown, true);
    window.removeEventListener('focusin', onFocusIn);
  }
  const { element, opener } = trap;
  const hasMovedOn = document.activeElement !== document.body && !element.contains(document.activeElement);
  // A text field would bring up the on-screen keyboard.
  if (hasMovedOn || !(opener instanceof HTMLElement) || opener.matches(TEXT_FIELDS)) return;
  if (!trap.hasKeyboard) hideRing(opener);
  moveTo(opener);
}

export const focus: Focus = {
  current: () => document.activeElement,
  isInField: () => Boolean(document.activeElement?.matches(TEXT_FIELDS)),
  trap(view, options) {
    const trap = { ...options, element: view as HTMLElement };
    traps.add(trap);
    // Capture phase: text fields and panels stop key propagation.
    window.addEventListener('keydown', onKeyDown, true);
    window.addEventListener('focusin', onFocusIn);
    if (activeTrap() === trap && !trap.element.contains(document.activeElement)) moveTo(trap.element);
    return () => release(trap);
  },
};
