import type { TransitionDirection } from './TransitionStates';

/** A screen's enter or exit transition. Shared presets are in `AppUIKit.Animations.Configs`. */
export interface TransitionConfiguration {
  /** Used when the flag `enableAnimatedScreens` is on. With "custom" the screen animates itself. */
  transitionType?: 'none' | 'left' | 'right' | 'top' | 'bottom' | 'opacity' | 'custom';
  /** Used when that flag is off. */
  direction?: TransitionDirection;
  /** In milliseconds. */
  duration?: number;
  easing?: (progress: number) => number;
}
