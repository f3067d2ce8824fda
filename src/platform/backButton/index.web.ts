import type { BackButton } from './types';

const listeners: Array<() => boolean> = [];
const GUARD = 'plenoro-back';
let isLeaving = false;

function press(): boolean {
  isLeaving = false;
  return [...listeners].reverse().some((listener) => listener());
}

/** One entry of the history stands before the page, so that the browser's button reaches the app first. */
function guard(): void {
  if (history.state !== GUARD) history.pushState(GUARD, '');
}

function onPopState(): void {
  if (press() && !isLeaving) guard();
  else history.back();
}

function onKey(event: KeyboardEvent): void {
  // While a word is being composed, the key belongs to that.
  if (event.key !== 'Escape' || event.isComposing) return;
  // Else the browser would use the same press to close what the app opens in answer to it.
  if (press()) event.preventDefault();
}

export const backButton: BackButton = {
  onPress(listener) {
    if (!listeners.length) {
      guard();
      window.addEventListener('popstate', onPopState);
      // On the way down to its target: text fields keep their keys to themselves.
      window.addEventListener('keydown', onKey, true);
      // Where there was no earlier page to leave to, or after a return from it, the guard is gone.
      window.addEventListener('pointerdown', guard);
    }
    listeners.push(listener);
    return () => {
      const at = listeners.lastIndexOf(listener);
      if (at >= 0) listeners.splice(at, 1);
      if (listeners.length) return;
      window.removeEventListener('popstate', onPopState);
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('pointerdown', guard);
    };
  },
  // Only the browser's own button leads out of a page, so the Escape key never closes the app.
  leaveApp() {
    isLeaving = true;
  },
};
