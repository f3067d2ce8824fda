import { ChannelLogger } from '#/runtime/logging/log';
import { ChangeNotifier } from '../ChangeNotifier';
import type { Flag, FlagSet, FlagValue, ValuesOf } from './makeFlag';
import { type SettingSource, SettingSources } from './SettingSources';

const log = new ChannelLogger('Flags');

/** Identifies the user to the flag service. */
export interface FlagUser {
  key?: string;
  name?: string;
  firstName?: string;
  lastName?: string;
  custom?: Record<string, unknown>;
}

export const LOGGED_OUT_USER: FlagUser = { key: 'LoggedOutUser' };

/** The overrides set on this device. */
export interface FlagOverrides {
  getValue(name: string): Promise<unknown>;
  setValue(name: string, value: FlagValue): Promise<void>;
  clearValue(name: string): Promise<void>;
}

/** The values from the flag service. */
export interface RemoteFlags {
  initialize(user: FlagUser): Promise<void>;
  /** Ignored until `initialize` has resolved. */
  setUserProperties(user: FlagUser): void;
  /** Until the service has responded, resolves to the value of the last run. */
  variation(name: string, defaultValue: FlagValue): Promise<unknown>;
  registerListener(name: string, listener: () => void): void;
  unregisterListener(name: string, listener: () => void): void;
}

export interface FlagSetting<T extends FlagValue = FlagValue> {
  value: T;
  source: SettingSource;
}

type SettingsOf<Set extends FlagSet> = {
  readonly [Name in keyof Set]: FlagSetting<ValuesOf<Set>[Name]>;
};

export type OverridesOf<Set extends FlagSet> = {
  readonly [Name in keyof Set]: { set(value: ValuesOf<Set>[Name]): void; clear(): void };
};

/** The snapshot that consumers read. Its identity is stable until a value or a source changes. */
export interface FlagsState<Set extends FlagSet> {
  settings: ValuesOf<Set>;
  flagsSettings: SettingsOf<Set>;
  overrides: OverridesOf<Set>;
  manager: FlagsManager<Set>;
}

type Source = 'REMOTE' | 'OVERRIDE';

/** Resolves every flag: the local override, else the remote value, else the default. */
export class FlagsManager<Set extends FlagSet> {
  private readonly valuesBySource: Record<Source, Map<string, FlagValue>> = {
    REMOTE: new Map(),
    OVERRIDE: new Map(),
  };
  private readonly notifier = new ChangeNotifier();
  /** The flags overridden in this run. Their stored values are stale. */
  private readonly overridden = new globalThis.Set<string>();
  private state: FlagsState<Set>;

  constructor(
    private readonly flags: Set,
    private readonly persistent?: FlagOverrides,
    private readonly remote?: RemoteFlags,
    private user: FlagUser = LOGGED_OUT_USER,
  ) {
    const overrides: Record<string, { set(value: FlagValue): void; clear(): void }> = {};
    for (const name of Object.keys(flags)) {
      overrides[name] = { set: (value) => this.override(name, value), clear: () => this.override(name) };
    }
    this.state = this.compute(overrides as OverridesOf<Set>);
    this.readOverrides();
    this.readRemote();
  }

  /** For code outside the component tree. */
  getValues = (): ValuesOf<Set> => this.state.settings;

  getState = (): FlagsState<Set> => this.state;

  /** Subscribes to changes. Returns an unsubscribe function. */
  readonly subscribe = this.notifier.subscribe;

  setUserProperties(user: FlagUser): void {
    this.user = user.key ? user : LOGGED_OUT_USER;
    this.remote?.setUserProperties(this.user);
  }

  private compute(overrides: OverridesOf<Set>): FlagsState<Set> {
    const settings: Record<string, FlagValue> = {};
    const flagsSettings: Record<string, FlagSetting> = {};
    for (const [name, { defaultValue }] of Object.entries(this.flags)) {
      const override = this.valuesBySource.OVERRIDE.get(name);
      const remote = this.valuesBySource.REMOTE.get(name);
      const source = override !== undefined ? 'OVERRIDE' : remote !== undefined ? 'REMOTE' : 'DEFAULT';
      const value = override ?? remote ?? defaultValue;
      settings[name] = value;
      flagsSettings[name] = { value, source: SettingSources[source] };
    }
    return {
      settings: settings as ValuesOf<Set>,
      flagsSettings: flagsSettings as SettingsOf<Set>,
      overrides,
      manager: this,
    };
  }

  /** Applies the values of one source, and notifies listeners once if anything changed. */
  private applyValues(source: Source, values: Iterable<readonly [name: string, value: unknown]>): void {
    const current = this.valuesBySource[source];
    let changed = false;
    for (const [name, value] of values) {
      // Both sources are external, so ignore a value of the wrong type.
      const validValue =
        typeof value === typeof this.flags[name]?.defaultValue ? (value as FlagValue) : undefined;
      if (current.get(name) === validValue) continue;
      if (validValue === undefined) current.delete(name);
      else current.set(name, validValue);
      changed = true;
    }
    if (!changed) return;
    this.state = this.compute(this.state.overrides);
    this.notifier.notify();
  }

  private override(name: string, value?: FlagValue): void {
    this.overridden.add(name);
    this.applyValues('OVERRIDE', [[name, value]]);
    const saved =
      value === undefined ? this.persistent?.clearValue(name) : this.persistent?.setValue(name, value);
    saved?.catch((error) => log.error(`Could not persist the flag ${name}`, error));
  }

  private async readOverrides(): Promise<void> {
    const { persistent } = this;
    if (!persistent) return;
    const read = await this.readEach(async (name) => (await persistent.getValue(name)) ?? undefined);
    this.applyValues(
      'OVERRIDE',
      read.filter(([name]) => !this.overridden.has(name)),
    );
  }

  private async readRemote(): Promise<void> {
    const { remote, user } = this;
    if (!remote) return;
    const fetchValue = async (name: string) => {
      const { defaultValue } = this.flags[name] as Flag;
      const value = await remote.variation(name, defaultValue);
      return value === defaultValue ? undefined : value;
    };
    const apply = async (names?: string[]) =>
      this.applyValues('REMOTE', await this.readEach(fetchValue, names));

    // The values of the last run apply meanwhile: without a network, the service never responds.
    const initialized = remote.initialize(user);
    apply();
    try {
      await initialized;
    } catch (error) {
      log.info('The flag service is unavailable', error);
    }
    // Users often sign in before the service has responded.
    if (this.user !== user) remote.setUserProperties(this.user);
    for (const name of Object.keys(this.flags)) remote.registerListener(name, () => apply([name]));
    await apply();
  }

  /** An unreadable flag counts as unset. */
  private readEach(read: (name: string) => Promise<unknown>, names = Object.keys(this.flags)) {
    return Promise.all(
      names.map(async (name): Promise<[string, unknown]> => {
        try {
          return [name, await read(name)];
        } catch (error) {
          log.warn(`Could not read the flag ${name}`, error);
          return [name, undefined];
        }
      }),
    );
  }
}
