import { ChannelLogger } from '#/runtime/logging/log';
import type { Flag, FlagSet, FlagValue, ValuesOf } from './makeFlag';
import { type SettingSource, SettingSources } from './SettingSources';

const log = new ChannelLogger('Flags');

/** Tells the flag service who is there. */
export interface FlagUser {
  key?: string;
  name?: string;
  firstName?: string;
  lastName?: string;
  custom?: Record<string, unknown>;
}

export const LOGGED_OUT_USER: FlagUser = { key: 'LoggedOutUser' };

/** What a user set on this device. */
export interface FlagOverrides {
  getValue(name: string): Promise<unknown>;
  setValue(name: string, value: FlagValue): Promise<void>;
  clearValue(name: string): Promise<void>;
}

/** What the flag service says. */
export interface RemoteFlags {
  initialize(user: FlagUser): Promise<void>;
  /** Lost before `initialize` has resolved. */
  setUserProperties(user: FlagUser): void;
  variation(name: string, defaultValue: FlagValue): Promise<unknown>;
  registerListener(name: string, listener: () => void): void;
  unregisterListener(name: string, listener: () => void): void;
}

export interface FlagSetting<T extends FlagValue = FlagValue> {
  value: T;
  source: SettingSource;
}

export type SettingsOf<Set extends FlagSet> = {
  readonly [Name in keyof Set]: FlagSetting<ValuesOf<Set>[Name]>;
};

export type OverridesOf<Set extends FlagSet> = {
  readonly [Name in keyof Set]: { set(value: ValuesOf<Set>[Name]): void; clear(): void };
};

/** Everything that readers of flags get. It stays the same record until a value or a source changes. */
export interface FlagsState<Set extends FlagSet> {
  settings: ValuesOf<Set>;
  flagsSettings: SettingsOf<Set>;
  overrides: OverridesOf<Set>;
  manager: FlagsManager<Set>;
}

type Source = 'REMOTE' | 'OVERRIDE';

/** Knows the value of every flag: what was set on this device, else what the service says, else the default. */
export class FlagsManager<Set extends FlagSet> {
  private readonly given: Record<Source, Map<string, FlagValue>> = { REMOTE: new Map(), OVERRIDE: new Map() };
  private readonly listeners = new globalThis.Set<() => void>();
  /** The flags that a user has changed in this run: what the store still says of them is old. */
  private readonly settled = new globalThis.Set<string>();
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
    this.readRemote().catch((error) => log.info('Flags go without the service', error));
  }

  /** For code outside the component tree. */
  getValues = (): ValuesOf<Set> => this.state.settings;

  getState = (): FlagsState<Set> => this.state;

  /** Calls the listener after each change; the result ends it. */
  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  setUserProperties(user: FlagUser): void {
    this.user = user.key ? user : LOGGED_OUT_USER;
    this.remote?.setUserProperties(this.user);
  }

  private compute(overrides: OverridesOf<Set>): FlagsState<Set> {
    const settings: Record<string, FlagValue> = {};
    const flagsSettings: Record<string, FlagSetting> = {};
    for (const [name, { defaultValue }] of Object.entries(this.flags)) {
      const override = this.given.OVERRIDE.get(name);
      const remote = this.given.REMOTE.get(name);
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

  /** Takes over what one source says, and tells the readers once if that changes anything. */
  private take(source: Source, values: Iterable<readonly [name: string, value: unknown]>): void {
    const given = this.given[source];
    let changed = false;
    for (const [name, value] of values) {
      // Both sources lie outside the code: a value of another type is none.
      const sound = typeof value === typeof this.flags[name]?.defaultValue ? (value as FlagValue) : undefined;
      if (given.get(name) === sound) continue;
      if (sound === undefined) given.delete(name);
      else given.set(name, sound);
      changed = true;
    }
    if (!changed) return;
    this.state = this.compute(this.state.overrides);
    for (const listener of this.listeners) listener();
  }

  private override(name: string, value?: FlagValue): void {
    this.settled.add(name);
    this.take('OVERRIDE', [[name, value]]);
    const kept =
      value === undefined ? this.persistent?.clearValue(name) : this.persistent?.setValue(name, value);
    kept?.catch((error) => log.error(`Could not keep the flag ${name} on this device`, error));
  }

  private async readOverrides(): Promise<void> {
    const { persistent } = this;
    if (!persistent) return;
    const read = await this.readEach(async (name) => (await persistent.getValue(name)) ?? undefined);
    this.take(
      'OVERRIDE',
      read.filter(([name]) => !this.settled.has(name)),
    );
  }

  private async readRemote(): Promise<void> {
    const { remote, user } = this;
    if (!remote) return;
    await remote.initialize(user);
    // Users are often signed in before the service has answered.
    if (this.user !== user) remote.setUserProperties(this.user);

    const ask = async (name: string) => {
      const { defaultValue } = this.flags[name] as Flag;
      const value = await remote.variation(name, defaultValue);
      return value === defaultValue ? undefined : value;
    };
    for (const name of Object.keys(this.flags)) {
      remote.registerListener(name, async () => this.take('REMOTE', await this.readEach(ask, [name])));
    }
    this.take('REMOTE', await this.readEach(ask));
  }

  /** A flag that cannot be read is as if nobody had set it. */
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
