import { cleanup, configure } from '@testing-library/react';
import { createRoot } from 'react-dom/client';
import { afterEach } from 'vitest';

// Enables React's warnings about updates outside act().
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

// Only a guard against hangs: a busy machine must not fail a test.
configure({ asyncUtilTimeout: 15_000 });

const reactEvents = document.createElement('div');
createRoot(reactEvents);

afterEach(() => {
  cleanup();
  document.body.replaceChildren();
  // React reports no selections while it believes that a mouse button is down.
  reactEvents.dispatchEvent(new MouseEvent('mouseup'));
  // After a touch, react-native-web ignores mouse events up to the next mouseup.
  document.dispatchEvent(new MouseEvent('mousedown', { buttons: 1 }));
  document.dispatchEvent(new MouseEvent('mouseup'));
});

// Stub animations: they take their duration but render nothing.
Element.prototype.animate = (_keyframes: unknown, options?: number | KeyframeAnimationOptions) => {
  const animation = { effect: null, onfinish: () => {}, oncancel: () => {}, cancel: () => {} };
  const duration = Number(typeof options === 'object' ? options.duration : options) || 0;
  const timer = setTimeout(() => animation.onfinish(), duration);
  animation.cancel = () => {
    clearTimeout(timer);
    animation.oncancel();
  };
  return animation as unknown as Animation;
};
