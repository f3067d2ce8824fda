import type { TransitionDirection } from './TransitionStates';

/** How a screen comes into view or leaves it. The records that screens share are `AppUIKit.Animations.Configs`. */
export interface TransitionConfiguration {
  /** Read while the flag `enableAnimatedScreens` is on. "custom" leaves the movement to the screen. */
  transitionType?: 'none' | 'left' | 'right' | 'top' | 'bottom' | 'opacity' | 'custom';
  /** Read while that flag is off. */
  direction?: TransitionDirection;
  /** In milliseconds. */
  duration?: number;
  easing?: (progress: number) => number;
}
