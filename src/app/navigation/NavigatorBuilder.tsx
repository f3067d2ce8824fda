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
import type { HandlesBackPress } from '#/core/types/Navigator';
import type { LinkedScreen, ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { TransitionStates } from '#/core/types/TransitionStates';
import { backButton } from '#/platform/backButton';
import { MovingFrame } from '#/platform/motion';
import { ErrorBoundary } from '#/ui/screens/ErrorBoundary';
import { type DirectionContainer, DirectionTransition } from './DirectionTransition';
import { ScreenAnimation } from './ScreenAnimation';
import { ScreenContextContainer } from './ScreenContext';
import { ScreenStack, type StackEntry } from './ScreenStack';

/**
 * A screen gets the fields of its descriptor and its navigator. What it wants to do itself on the back button it
 * offers as `handleBackPress` of its instance: a class as a method, a function with `useImperativeHandle`.
 */
// biome-ignore lint/suspicious/noExplicitAny: each screen has props of its own, and descriptors are looked up by name
export type ScreenComponent = ComponentType<any>;

interface DrawnProps {
  entry: StackEntry;
  component: ScreenComponent;
  container?: DirectionContainer;
  instance?: Ref<unknown>;
  canGoBack: boolean;
  finalizeTransition(identifier: string): void;
}

/** One screen of the stack, inside its transition. */
const DrawnScreen = memo(function DrawnScreen({ entry, component: Screen, ...props }: DrawnProps) {
  const { transitionState, transitionConfiguration: configuration, identifier } = entry;
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  // For as long as it is drawn: the other pieces would make the screen start anew.
  const [isAnimated] = useState(enableAnimatedScreens);
  const testID = `screen_${entry.screen.name}`;
  const onAnimationComplete = () => {
    // A screen that was uncovered may move as well. That is no transition of its own.
    if (transitionState !== TransitionStates.AT_REST) props.finalizeTransition(identifier);
  };

  // A link may have written the fields, so what React and the screen rely on comes last.
  const { key: _key, ...fields }: LinkedScreen = entry.screen;
  const screen = (
    <ErrorBoundary
      name={entry.screen.name}
      onBack={props.canGoBack ? () => entry.navigator.popScreen() : undefined}
    >
      <Screen {...fields} navigator={entry.navigator} ref={props.instance} />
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

/** At rest only the screen on top is drawn; while one moves, also the one that it covers or uncovers. */
function drawn(entries: readonly StackEntry[]): StackEntry[] {
  const moves = (entry?: StackEntry) => !!entry && entry.transitionState !== TransitionStates.AT_REST;
  return entries.filter((entry, at) => at === entries.length - 1 || moves(entry) || moves(entries[at + 1]));
}

export interface NavigatorScreens {
  initialScreen: ScreenDescriptor;
  /** Shown when the stack would become empty. */
  defaultScreen: ScreenDescriptor;
}

export interface NavigatorProps {
  /** Takes the place of the one that the navigator was built with. */
  initialScreen?: ScreenDescriptor;
  updateCurrentScreen?: (screen: ScreenDescriptor) => void;
  /** For whoever opens screens from outside. */
  ref?: Ref<NavigatorInstance>;
}

export type NavigatorInstance = Pick<ScreenStack, 'validateScreen' | 'pushScreen' | 'getTop'>;

/** Makes navigators over a table of screens. */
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

const Nothing: ScreenComponent = () => null;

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
        backButton.leaveApp();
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
      {drawn(entries).map((entry, at) => (
        <DrawnScreen
          key={entry.identifier}
          entry={entry}
          component={components.get(entry.screen.name) ?? Nothing}
          container={container}
          instance={at === 0 ? active : undefined}
          canGoBack={entry !== entries[0]}
          finalizeTransition={stack.finalizeTransition}
        />
      ))}
    </MovingFrame>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 } });
