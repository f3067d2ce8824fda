export const TransitionStates = {
  TRANSITION_IN: 'TRANSITION_IN',
  TRANSITION_OUT: 'TRANSITION_OUT',
  AT_REST: 'AT_REST',
} as const;

export type TransitionState = keyof typeof TransitionStates;

export const TransitionDirections = {
  LEFT: 'LEFT',
  RIGHT: 'RIGHT',
  TOP: 'TOP',
  BOTTOM: 'BOTTOM',
  NONE: 'NONE',
} as const;

export type TransitionDirection = keyof typeof TransitionDirections;
