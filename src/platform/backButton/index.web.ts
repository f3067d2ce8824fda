import type { BackButton } from './types';

const listeners: Array<() => boolean> = [];
const GUARD = 'plenoro-back';
let leaving = false;

function press(): boolean {
  for (const listener of [...listeners].reverse()) if (listener()) return true;
  return false;
}

/** One entry of the history stands before the page, so that the browser's button reaches the app first. */
function guard(): void {
  if (history.state !== GUARD) history.pushState(GUARD, '');
}

function onPopState(): void {
  if (leaving) return;
  if (press()) guard();
  else backButton.leaveApp();
}

function onKey(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.defaultPrevented) press();
}

export const backButton: BackButton = {
  onPress(listener) {
    if (!listeners.length) {
      guard();
      window.addEventListener('popstate', onPopState);
      window.addEventListener('keydown', onKey);
    }
    listeners.push(listener);
    return () => {
      const at = listeners.lastIndexOf(listener);
      if (at >= 0) listeners.splice(at, 1);
      if (listeners.length) return;
      window.removeEventListener('popstate', onPopState);
      window.removeEventListener('keydown', onKey);
    };
  },
  leaveApp() {
    leaving = true;
    history.back();
  },
};
