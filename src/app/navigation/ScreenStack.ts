import { ChangeNotifier } from '#/core/ChangeNotifier';
import { ScreenMemory } from '#/core/ScreenMemory';
import type { Navigator } from '#/core/types/Navigator';
import type { LinkedScreen, ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import type { TransitionConfiguration } from '#/core/types/TransitionConfiguration';
import { type TransitionState, TransitionStates } from '#/core/types/TransitionStates';
import { getLogger } from '#/runtime/logging/getLogger';

const { TRANSITION_IN, TRANSITION_OUT, AT_REST } = TransitionStates;

const log = getLogger('Navigator');

export interface StackEntry {
  readonly screen: ScreenDescriptor;
  readonly identifier: string;
  readonly transitionState: TransitionState;
  readonly transitionConfiguration?: TransitionConfiguration & { identifierReplaced?: string };
  /** Set when a pop specified a transition for uncovering this entry. */
  readonly animatesUncover?: boolean;
  /** Its identity changes only with the transition state. */
  readonly navigator: Navigator;
  readonly memory: ScreenMemory;
}

type Entries = readonly StackEntry[];

const missingEntryMessage = (identifier: string, operation: string) =>
  `Couldn't find stack entry with identifier ${identifier}. This probably happened because you invoked ${operation} after the component was popped.`;

export interface ScreenStackOptions {
  initialScreen: ScreenDescriptor;
  /** Shown when the stack has become empty. */
  defaultScreen: ScreenDescriptor;
  isRegistered(name: string): boolean;
}

/** The stack of open screens, and its operations. */
export class ScreenStack {
  private entries: Entries;
  /** The pending entries of an open transaction. */
  private pending: Entries | undefined;
  private nextIdentifier = 0;
  // Names only: whole entries would keep the screens' props in memory.
  private readonly history: string[];
  private lastOnTop = 'DEFAULT';
  private readonly notifier = new ChangeNotifier();
  private readonly shared: Omit<Navigator, 'transitionState' | 'setScreenProps'>;

  constructor(private readonly options: ScreenStackOptions) {
    this.shared = {
      validateScreen: this.validateScreen,
      pushScreen: this.pushScreen,
      popScreen: this.popScreen,
      popScreensUntil: this.popScreensUntil,
      replaceScreen: this.replaceScreen,
      getHistory: () => [...this.history],
      getCurrentScreenProps: () => this.getTop().screen,
      startTransaction: this.startTransaction,
      commitTransaction: this.commitTransaction,
      rollbackTransaction: this.rollbackTransaction,
    };
    this.entries = [this.makeEntry(options.initialScreen, undefined, 'DEFAULT')];
    this.history = [options.initialScreen.name];
  }

  getEntries = (): Entries => this.entries;

  getTop = (): StackEntry => this.top(this.entries);

  readonly subscribe = this.notifier.subscribe;

  validateScreen = (screen: LinkedScreen | undefined): ScreenDescriptor => {
    if (screen?.name && this.options.isRegistered(screen.name)) return screen as ScreenDescriptor;
    throw new Error('Invalid screen provided to validateScreen');
  };

  pushScreen = (screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean => {
    if (this.isBusy()) return false;
    this.set([...this.workingEntries(), this.makeEntry(screen, configuration)]);
    return true;
  };

  popScreen = (configuration?: TransitionConfiguration, below?: TransitionConfiguration): boolean => {
    if (this.isBusy()) return false;
    const entries = this.workingEntries();
    const rest = entries.slice(0, -1);
    const popped = entries.at(-1);
    // Inside a transaction the last screen may be gone already.
    if (configuration && popped) {
      const leaving = { ...this.withState(popped, TRANSITION_OUT), transitionConfiguration: configuration };
      this.set([...this.uncover(rest, below), leaving]);
    } else this.set(this.uncover(rest));
    return true;
  };

  popScreensUntil = (target: string | ((screen: ScreenDescriptor) => boolean)): boolean => {
    if (this.isBusy()) return false;
    const entries = this.workingEntries();
    const isTarget = typeof target === 'string' ? ({ name }: ScreenDescriptor) => name === target : target;
    const index = entries.findLastIndex(({ screen }) => isTarget(screen));
    if (index < 0) return false;
    if (index < entries.length - 1) this.set(this.uncover(entries.slice(0, index + 1)));
    return true;
  };

  replaceScreen = (screen: ScreenDescriptor, configuration?: TransitionConfiguration): boolean => {
    if (this.isBusy()) return false;
    const entries = this.workingEntries();
    // With a transition the old screen stays until the new one covers it.
    const identifierReplaced = entries.at(-1)?.identifier;
    this.set(
      configuration
        ? [...entries, this.makeEntry(screen, { ...configuration, identifierReplaced })]
        : [...entries.slice(0, -1), this.makeEntry(screen)],
    );
    return true;
  };

  startTransaction = (): void => {
    this.pending ??= this.entries;
  };

  commitTransaction = (): void => {
    const { pending } = this;
    this.pending = undefined;
    if (pending) this.set(pending);
  };

  rollbackTransaction = (): void => {
    this.pending = undefined;
  };

  /** Called when a screen's transition has ended. */
  finalizeTransition = (identifier: string): void => {
    const entry = this.entries.find((entry) => entry.identifier === identifier);
    if (!entry) {
      log.warn(missingEntryMessage(identifier, 'finalizeTransition'));
      return;
    }
    const { transitionState, transitionConfiguration } = entry;
    if (transitionState === AT_REST) {
      log.warn(
        'You called finalizeTransition even though the stack entry was already at rest. You should only transition if your transition state is not AT_REST.',
      );
      return;
    }
    const leaving =
      transitionState === TRANSITION_OUT ? identifier : transitionConfiguration?.identifierReplaced;
    const finish = (entries: Entries) =>
      entries
        .filter((other) => other.identifier !== leaving)
        .map((other) =>
          other.identifier === identifier && other.transitionState === transitionState
            ? this.withState(other, AT_REST)
            : other,
        );
    // Update both, or a rollback would leave the screen in transition forever.
    if (this.pending) this.pending = finish(this.pending);
    this.publish(finish(this.entries));
  };

  private setScreenProps(identifier: string, props: Record<string, unknown>): void {
    const entries = this.workingEntries();
    if (!entries.some((entry) => entry.identifier === identifier)) {
      throw new Error(missingEntryMessage(identifier, 'setScreenProps'));
    }
    this.set(
      entries.map((entry) =>
        entry.identifier === identifier ? { ...entry, screen: { ...entry.screen, ...props } } : entry,
      ),
    );
  }

  private workingEntries(): Entries {
    return this.pending ?? this.entries;
  }

  private top(entries: Entries): StackEntry {
    return entries[entries.length - 1] as StackEntry;
  }

  /** Changes are rejected during a transition, so that a double tap does not open two screens. */
  private isBusy(): boolean {
    return !this.pending && this.top(this.entries).transitionState !== AT_REST;
  }

  private set(entries: Entries): void {
    if (this.pending) this.pending = entries;
    else this.publish(entries);
  }

  private publish(entries: Entries): void {
    this.entries = entries.length ? entries : [this.makeEntry(this.options.defaultScreen)];
    const top = this.top(this.entries);
    if (top.identifier !== this.lastOnTop) {
      this.lastOnTop = top.identifier;
      this.history.push(top.screen.name);
    }
    this.notifier.notify();
  }

  /** Sets how the top entry is uncovered. */
  private uncover(entries: Entries, configuration?: TransitionConfiguration): Entries {
    const top = entries[entries.length - 1];
    if (!top || (!configuration && !top.animatesUncover)) return entries;
    const transitionConfiguration = configuration ?? top.transitionConfiguration;
    return [...entries.slice(0, -1), { ...top, transitionConfiguration, animatesUncover: !!configuration }];
  }

  private makeEntry(
    screen: ScreenDescriptor,
    transitionConfiguration?: StackEntry['transitionConfiguration'],
    identifier = String(this.nextIdentifier++),
  ): StackEntry {
    const transitionState = transitionConfiguration ? TRANSITION_IN : AT_REST;
    const navigator: Navigator = {
      ...this.shared,
      transitionState,
      setScreenProps: (props) => this.setScreenProps(identifier, props),
    };
    const memory = new ScreenMemory();
    return { screen, identifier, transitionState, transitionConfiguration, navigator, memory };
  }

  private withState(entry: StackEntry, transitionState: TransitionState): StackEntry {
    return { ...entry, transitionState, navigator: { ...entry.navigator, transitionState } };
  }
}
