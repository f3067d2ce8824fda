import {
  type ComponentType,
  memo,
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { StyleSheet } from 'react-native';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { ScreenMemoryContext } from '#/core/ScreenMemory';
import type { HandlesBackPress } from '#/core/types/Navigator';
import type { LinkedScreen, ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { TransitionStates } from '#/core/types/TransitionStates';
import { backButton } from '#/platform/backButton';
import { MovingFrame } from '#/platform/motion';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { type DirectionContainer, DirectionTransition } from './DirectionTransition';
import { DoubleTapShield } from './DoubleTapShield';
import { ScreenAnimation } from './ScreenAnimation';
import { ScreenContextContainer } from './ScreenContext';
import { ScreenStack, type StackEntry } from './ScreenStack';

/**
 * A screen receives its descriptor's fields and its navigator. To handle the back button, it exposes
 * `handleBackPress` on its instance: as a class method, or with `useImperativeHandle`.
 */
// biome-ignore lint/suspicious/noExplicitAny: each screen has its own props, and descriptors are looked up by name
export type ScreenComponent = ComponentType<any>;

interface StackScreenProps {
  entry: StackEntry;
  component: ScreenComponent;
  container?: DirectionContainer;
  instance?: Ref<unknown>;
  canGoBack: boolean;
  finalizeTransition(identifier: string): void;
}

/** One screen of the stack, inside its transition. */
const StackScreen = memo(function StackScreen({ entry, component: Screen, ...props }: StackScreenProps) {
  const { transitionState, transitionConfiguration: configuration, identifier } = entry;
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  // Fixed while mounted: switching the wrapper would remount the screen.
  const [isAnimated] = useState(enableAnimatedScreens);
  const testID = `screen_${entry.screen.name}`;
  const onAnimationComplete = () => {
    // An uncovered screen may animate too, but that is not its own transition.
    if (transitionState !== TransitionStates.AT_REST) props.finalizeTransition(identifier);
  };

  // A link may have supplied the fields, so the props that React and the screen rely on come last.
  const { key: _key, ...fields }: LinkedScreen = entry.screen;
  const screen = (
    <ErrorBoundary
      name={entry.screen.name}
      onBack={props.canGoBack ? () => entry.navigator.popScreen() : undefined}
    >
      <ScreenMemoryContext value={entry.memory}>
        <Screen {...fields} navigator={entry.navigator} ref={props.instance} />
      </ScreenMemoryContext>
    </ErrorBoundary>
  );
  return (
    <ScreenContextContainer
      transitionType={configuration?.transitionType}
      duration={configuration?.duration}
      easing={configuration?.easing}
      transitionState={transitionState}
      onAnimationComplete={isAnimated ? onAnimationComplete : undefined}
    >
      {isAnimated ? (
        <ScreenAnimation testID={testID}>{screen}</ScreenAnimation>
      ) : (
        <DirectionTransition
          testID={testID}
          entry={entry}
          container={props.container}
          onAnimationComplete={onAnimationComplete}
        >
          {screen}
        </DirectionTransition>
      )}
    </ScreenContextContainer>
  );
});

/** At rest only the top screen is rendered; during a transition, also the one that it covers or uncovers. */
function visibleEntries(entries: readonly StackEntry[]): StackEntry[] {
  const isTransitioning = (entry?: StackEntry) =>
    !!entry && entry.transitionState !== TransitionStates.AT_REST;
  return entries.filter(
    (entry, index) =>
      index === entries.length - 1 || isTransitioning(entry) || isTransitioning(entries[index + 1]),
  );
}

export interface NavigatorScreens {
  initialScreen: ScreenDescriptor;
  /** Shown when the stack would become empty. */
  defaultScreen: ScreenDescriptor;
}

export interface NavigatorProps {
  /** Overrides the initial screen that the navigator was built with. */
  initialScreen?: ScreenDescriptor;
  updateCurrentScreen?: (screen: ScreenDescriptor) => void;
  /** For opening screens from outside the navigator. */
  ref?: Ref<NavigatorInstance>;
}

export type NavigatorInstance = Pick<ScreenStack, 'validateScreen' | 'pushScreen' | 'getTop'>;

/** Builds navigators from a table of screens. */
export class NavigatorBuilder {
  private readonly components = new Map<string, ScreenComponent>();

  /** Registers a screen. Only the sample's name is kept; `ScreenParams` declares its props. */
  setComponent(sample: LinkedScreen, component: ScreenComponent): void {
    const name: unknown = sample.name;
    if (typeof name !== 'string') throw new Error('Every screen must have a name field which is a string.');
    if (this.components.has(name)) throw new Error(`Setting the component for ${name} twice!`);
    this.components.set(name, component);
  }

  build(screens: NavigatorScreens, container?: DirectionContainer): ComponentType<NavigatorProps> {
    const { components } = this;
    return function ScreenNavigator(props: NavigatorProps) {
      return <StackView {...props} screens={screens} components={components} container={container} />;
    };
  }
}

interface StackViewProps extends NavigatorProps {
  screens: NavigatorScreens;
  components: ReadonlyMap<string, ScreenComponent>;
  container?: DirectionContainer;
}

const EmptyScreen: ScreenComponent = () => null;

function StackView({
  screens,
  components,
  container,
  initialScreen,
  updateCurrentScreen,
  ref,
}: StackViewProps) {
  const [stack] = useState(
    () =>
      new ScreenStack({
        initialScreen: initialScreen ?? screens.initialScreen,
        defaultScreen: screens.defaultScreen,
        isRegistered: (name) => components.has(name),
      }),
  );
  const entries = useSyncExternalStore(stack.subscribe, stack.getEntries, stack.getEntries);
  const active = useRef<Partial<HandlesBackPress>>(null);
  useImperativeHandle(
    ref,
    () => ({
      validateScreen: stack.validateScreen,
      getTop: stack.getTop,
      pushScreen(...screen) {
        if (!active.current?.handleCover) return stack.pushScreen(...screen);
        active.current.handleCover(() => stack.pushScreen(...screen));
        return true;
      },
    }),
    [stack],
  );

  useEffect(() => {
    updateCurrentScreen?.(stack.getTop().screen);
  });

  useEffect(() => {
    const goBack = () => {
      if (stack.getEntries().length === 1) {
        backButton.exitApp();
        return false;
      }
      stack.popScreen();
      return true;
    };
    return backButton.onPress(() => {
      if (active.current?.handleBackPress) active.current.handleBackPress(goBack);
      else goBack();
      return true;
    });
  }, [stack]);

  return (
    <MovingFrame style={styles.window}>
      {visibleEntries(entries).map((entry, index) => (
        <StackScreen
          key={entry.identifier}
          entry={entry}
          component={components.get(entry.screen.name) ?? EmptyScreen}
          container={container}
          instance={index === 0 ? active : undefined}
          canGoBack={entry !== entries[0]}
          finalizeTransition={stack.finalizeTransition}
        />
      ))}
      <DoubleTapShield entries={entries} />
    </MovingFrame>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 } });
