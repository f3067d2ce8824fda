import type { LinkedScreen, ScreenDescriptor, ScreenName, ScreenParams } from './ScreenDescriptor';
import type { TransitionConfiguration } from './TransitionConfiguration';
import type { TransitionState } from './TransitionStates';

/**
 * A screen's handle on its stack, passed as the prop `navigator`. Operations that change the stack return false while
 * a transition runs.
 */
export interface Navigator<Params = Record<string, unknown>> {
  /** Returns the descriptor. Throws if no screen of that name is registered. */
  validateScreen(screen: LinkedScreen | undefined): ScreenDescriptor;
  pushScreen(screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean;
  /** `below` configures the transition of the screen that is revealed. */
  popScreen(configuration?: TransitionConfiguration, below?: TransitionConfiguration): boolean;
  /** Takes the name of a screen, or a function that finds it. */
  popScreensUntil(target: ScreenName | ((screen: ScreenDescriptor) => boolean)): boolean;
  replaceScreen(screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean;
  /** The names of the screens that have been on top, oldest first. */
  getHistory(): string[];
  /** This screen's state at the time of the render. */
  readonly transitionState: TransitionState;
  /** Updates this screen's props. They persist while it is covered. */
  setScreenProps(props: Partial<Params>): void;
  /** The descriptor of the screen on top. */
  getCurrentScreenProps(): ScreenDescriptor;
  /** Buffers changes until the commit, then applies them as one. */
  startTransaction(): void;
  commitTransaction(): void;
  rollbackTransaction(): void;
}

/** The props every screen receives in addition to its descriptor's fields. */
export interface ScreenProps {
  navigator: Navigator;
}

/** All props of the screen `Name`: the fields of its descriptor, and a navigator that can change them. */
export type PropsOfScreen<Name extends ScreenName> = ScreenParams[Name] & {
  navigator: Navigator<ScreenParams[Name]>;
};

/** Lets a screen handle the back button. The default handler returns whether it went back. */
export interface HandlesBackPress {
  handleBackPress(defaultHandler: () => boolean): void;
  /** Called before a link or a notification covers the screen, which unmounts it. `proceed` opens the new screen. */
  handleCover?(proceed: () => void): void;
}
