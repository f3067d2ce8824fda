import { activeTrap } from '../focus/traps';
import type { BackButton } from './types';

const listeners: Array<() => boolean> = [];
const GUARD = 'plenoro-back';
let isLeaving = false;

function press(): boolean {
  isLeaving = false;
  // As on a phone, an alert takes the press and the screen below it stays.
  const alert = [...document.querySelectorAll('dialog[open]')].at(-1);
  if (alert) {
    alert.dispatchEvent(new Event('cancel', { cancelable: true }));
    return true;
  }
  return [...listeners].reverse().some((listener) => listener());
}

/** Pushes a history entry so that the browser's back button reaches the app first. */
function pushGuardEntry(): void {
  if (history.state !== GUARD) history.pushState(GUARD, '');
}

function onPopState(): void {
  if (press() && !isLeaving) pushGuardEntry();
  else history.back();
}

function onKey(event: KeyboardEvent): void {
  // Ignore Escape during IME composition.
  if (event.key !== 'Escape' || event.isComposing) return;
  // An open sheet closes instead.
  if (activeTrap()?.getDismiss()) return;
  // Otherwise the same key press would close whatever the app opens in response.
  if (press()) event.preventDefault();
}

export const backButton: BackButton = {
  onPress(listener) {
    if (!listeners.length) {
      pushGuardEntry();
      window.addEventListener('popstate', onPopState);
      // Capture phase: text fields stop key propagation.
      window.addEventListener('keydown', onKey, true);
      // Restores the guard entry, which is lost when there was no previous page or the user returned from it.
      window.addEventListener('pointerdown', pushGuardEntry);
    }
    listeners.push(listener);
    return () => {
      const index = listeners.lastIndexOf(listener);
      if (index >= 0) listeners.splice(index, 1);
      if (listeners.length) return;
      window.removeEventListener('popstate', onPopState);
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('pointerdown', pushGuardEntry);
    };
  },
  // Only the browser's back button leaves the page; Escape never closes the app.
  exitApp() {
    isLeaving = true;
  },
};
