import type { LinkedScreen, ScreenDescriptor, ScreenName, ScreenParams } from './ScreenDescriptor';
import type { TransitionConfiguration } from './TransitionConfiguration';
import type { TransitionState } from './TransitionStates';

/**
 * What a screen changes its stack with; every screen gets its own as the prop `navigator`. Operations that
 * change the stack answer false when they are refused, which they are while a transition runs.
 */
export interface Navigator<Params = Record<string, unknown>> {
  /** The descriptor itself. Throws when no screen of that name is registered. */
  validateScreen(screen: LinkedScreen | undefined): ScreenDescriptor;
  pushScreen(screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean;
  /** `below` governs how the uncovered screen comes back into view. */
  popScreen(configuration?: TransitionConfiguration, below?: TransitionConfiguration): boolean;
  popScreensUntil(name: ScreenName): boolean;
  replaceScreen(screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean;
  /** The names of the screens that have been on top, oldest first. */
  getHistory(): string[];
  /** Of this screen, when it was drawn. */
  readonly transitionState: TransitionState;
  /** Changes this screen's props for good: they are there again when the user comes back to it. */
  setScreenProps(props: Partial<Params>): void;
  /** The descriptor of the screen on top. */
  getCurrentScreenProps(): ScreenDescriptor;
  /** Until the commit, changes are only noted; then they show as one. */
  startTransaction(): void;
  commitTransaction(): void;
  rollbackTransaction(): void;
}

/** What every screen gets beside the fields of its descriptor. */
export interface ScreenProps {
  navigator: Navigator;
}

/** All props of the screen `Name`: the fields of its descriptor, and a navigator that can change them. */
export type PropsOfScreen<Name extends ScreenName> = ScreenParams[Name] & {
  navigator: Navigator<ScreenParams[Name]>;
};

/** A screen may decide itself what the back button does. The default handler tells whether it went back. */
export interface HandlesBackPress {
  handleBackPress(defaultHandler: () => boolean): void;
  /** Called before a link or a notification covers the screen, which unmounts it. `proceed` opens the new screen. */
  handleCover?(proceed: () => void): void;
}
