import { cleanup } from '@testing-library/react';
import { afterEach } from 'vitest';

// Enables React's warnings about updates outside act().
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);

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
