import { Easing } from 'react-native';

/** Configuration of a screen transition. */
interface ScreenTransition {
  /** "custom" drives the transition progress and lets the screen animate itself. */
  transitionType: 'top' | 'bottom' | 'left' | 'right' | 'custom' | 'none';
  /** In milliseconds. */
  duration?: number;
  easing?: (progress: number) => number;
}

/** Transition configuration for containers that only support directions. */
interface ContainerTransition {
  direction: 'LEFT' | 'RIGHT' | 'BOTTOM' | 'NONE';
  duration: number;
}

const Configs = {
  ScreenSlideUp: { transitionType: 'top', duration: 250 },
  ScreenSlideDown: { transitionType: 'bottom', duration: 250 },
  ScreenSlideLeft: { transitionType: 'left', duration: 250 },
  ScreenSlideRight: { transitionType: 'right', duration: 250 },
  CardSlideUpTransition: { transitionType: 'custom', duration: 300, easing: Easing.bezier(0.5, 0, 1, 0.5) },
  None: { transitionType: 'none' },
  ProfileTransition: { transitionType: 'custom', duration: 400 },
  SpaceLogTransitionIn: { transitionType: 'custom', duration: 666 },
  OldScreenSlideLeft: { direction: 'LEFT', duration: 250 },
  OldScreenSlideRight: { direction: 'RIGHT', duration: 250 },
  OldScreenSlideBottom: { direction: 'BOTTOM', duration: 250 },
  OldNone: { direction: 'NONE', duration: 250 },
} as const satisfies Record<string, ScreenTransition | ContainerTransition>;

export const Animations = { Configs };
