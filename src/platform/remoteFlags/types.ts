interface FlagServiceOptions {
  mobileKey: string;
  /** Flag service URL; "/events" under it streams changes. */
  url: string;
}

/** Remote feature flags, updated at runtime. */
export interface RemoteFlags {
  /** Resolves once the values have loaded; rejects if there is no flag service. */
  configure(options: FlagServiceOptions, user: object): Promise<void>;
  /** Sets the user that flags are evaluated for. */
  identify(user: object): void;
  boolVariation(name: string, defaultValue: boolean): Promise<boolean>;
  floatVariation(name: string, defaultValue: number): Promise<number>;
  stringVariation(name: string, defaultValue: string): Promise<string>;
  /** The listener is called when the value of that flag changes. */
  addListener(name: string, listener: () => void): void;
  removeListener(name: string, listener: () => void): void;
}
