import { cleanup } from '@testing-library/react';
import { afterEach } from 'vitest';

// Enables React's warnings about updates outside act().
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);

// Stub animations: they take their duration but render nothing.
Element.prototype.animate = (_steps: unknown, options?: number | KeyframeAnimationOptions) => {
  const movement = { effect: null, onfinish: () => {}, oncancel: () => {}, cancel: () => {} };
  const duration = Number(typeof options === 'object' ? options.duration : options) || 0;
  const timer = setTimeout(() => movement.onfinish(), duration);
  movement.cancel = () => {
    clearTimeout(timer);
    movement.oncancel();
  };
  return movement as unknown as Animation;
};
