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

const EASE = Easing.inOut(Easing.ease);

interface Slide {
  property: 'translateX' | 'translateY';
  /** The offscreen position, in window sizes. */
  offset: number;
}

/** Slides by the side from which a screen enters. */
const DIRECTIONS = new Map<string | undefined, Slide>([
  ['LEFT', { property: 'translateX', offset: -1 }],
  ['RIGHT', { property: 'translateX', offset: 1 }],
  ['TOP', { property: 'translateY', offset: -1 }],
  ['BOTTOM', { property: 'translateY', offset: 1 }],
  ['NONE', { property: 'translateX', offset: 0 }],
]);
const INSTANT = { property: 'translateX', offset: -1, duration: 1 } as const;

/** Wraps a screen and animates it in and out, like the kit's `AnimatedContainer`. */
export type DirectionContainer = ComponentType<MovingViewProps>;

interface Props {
  entry: StackEntry;
  testID?: string;
  container?: DirectionContainer;
  onAnimationComplete: () => void;
  children?: ReactNode;
}

function getSlideProps(configuration: TransitionConfiguration | undefined) {
  if (!configuration) return INSTANT;
  const slideProps = DIRECTIONS.get(configuration.direction);
  if (slideProps) return { ...slideProps, duration: configuration.duration ?? DEFAULT_TRANSITION_DURATION };
  log.error(`Don't know that direction: ${configuration.direction}`);
  return INSTANT;
}

/** The legacy transitions: a screen slides in from, and out to, a side of the window. */
export function DirectionTransition({ entry, container: Container = MovingView, ...props }: Props) {
  const { testID, onAnimationComplete, children } = props;
  const { transitionState, transitionConfiguration, animatesUncover = false } = entry;
  const { offset, ...slideProps } = useMemo(
    () => getSlideProps(transitionConfiguration),
    [transitionConfiguration],
  );
  const { width, height } = screen.window();
  return (
    <Container
      testID={testID}
      {...slideProps}
      valueCollapsed={offset * (slideProps.property === 'translateX' ? width : height)}
      valueExpanded={0}
      easing={EASE}
      expanded={transitionState !== TransitionStates.TRANSITION_OUT}
      // An uncovered screen is already in place.
      animateToInitialValue={transitionState !== TransitionStates.AT_REST || animatesUncover}
      // An interrupted animation continues as another one, or its screen has unmounted.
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
