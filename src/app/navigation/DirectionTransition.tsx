import { type ComponentType, type ReactNode, useMemo } from 'react';
import { Easing, StyleSheet } from 'react-native';
import type { TransitionConfiguration } from '#/core/types/TransitionConfiguration';
import { TransitionStates } from '#/core/types/TransitionStates';
import { MovingView } from '#/platform/motion';
import type { MovingViewProps } from '#/platform/motion/types';
import { screen } from '#/platform/screen';
import { getLogger } from '#/runtime/logging/getLogger';
import { DEFAULT_TRANSITION_DURATION } from './ScreenContext';
import type { StackEntry } from './ScreenStack';

const log = getLogger('Transitions');

const { width: WIDTH, height: HEIGHT } = screen.window();
const EASE = Easing.inOut(Easing.ease);

/** Where a screen comes from. */
const WAYS = new Map<string | undefined, Pick<MovingViewProps, 'property' | 'valueCollapsed'>>([
  ['LEFT', { property: 'translateX', valueCollapsed: -WIDTH }],
  ['RIGHT', { property: 'translateX', valueCollapsed: WIDTH }],
  ['TOP', { property: 'translateY', valueCollapsed: -HEIGHT }],
  ['BOTTOM', { property: 'translateY', valueCollapsed: HEIGHT }],
  ['NONE', { property: 'translateX', valueCollapsed: 0 }],
]);
const AT_ONCE = { property: 'translateX', valueCollapsed: -WIDTH, duration: 1 } as const;

/** Holds a screen and moves it in and out; `AnimatedContainer` of the kits is one too. */
export type DirectionContainer = ComponentType<MovingViewProps>;

interface Props {
  entry: StackEntry;
  testID?: string;
  container?: DirectionContainer;
  onAnimationComplete: () => void;
  children?: ReactNode;
}

function wayOf(configuration: TransitionConfiguration | undefined) {
  if (!configuration) return AT_ONCE;
  const way = WAYS.get(configuration.direction);
  if (way) return { ...way, duration: configuration.duration ?? DEFAULT_TRANSITION_DURATION };
  log.error(`Don't know that direction: ${configuration.direction}`);
  return AT_ONCE;
}

/** The older transitions: a screen slides in from a side of the window, and out to one. */
export function DirectionTransition({ entry, container: Container = MovingView, ...props }: Props) {
  const { testID, onAnimationComplete, children } = props;
  const { transitionState, transitionConfiguration, comesBack = false } = entry;
  const way = useMemo(() => wayOf(transitionConfiguration), [transitionConfiguration]);
  return (
    <Container
      testID={testID}
      {...way}
      valueExpanded={0}
      easing={EASE}
      expanded={transitionState !== TransitionStates.TRANSITION_OUT}
      // A screen that merely lay under another one is there already when it is uncovered.
      animateToInitialValue={transitionState !== TransitionStates.AT_REST || comesBack}
      // What was cut short goes on as another movement, or the screen is gone.
      onAnimationComplete={({ finished }) => finished && onAnimationComplete()}
      style={styles.screen}
    >
      {children}
    </Container>
  );
}

const styles = StyleSheet.create({
  screen: { position: 'absolute', top: 0, left: 0, width: '100%', height: '100%', backgroundColor: 'white' },
});
