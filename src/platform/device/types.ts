export type OS = 'android' | 'ios' | 'web';

/** Device information. */
export interface Device {
  readonly os: OS;
  /** OS version: a number on Android, a string elsewhere. */
  readonly osVersion: string | number;
  /** What its owner or its maker calls it, "" when unknown. */
  name(): string;
  /** The maker's name of the model, for example "iPhone 11". */
  model(): string;
  systemName(): string;
  systemVersion(): string;
  /** Stable for this installation. */
  id(): Promise<string>;
  userAgent(): Promise<string>;
  isEmulator(): Promise<boolean>;
  bundleID(): string;
  appVersion(): string;
  buildNumber(): string;
  /** Two letters, "" when unknown. */
  country(): string;
}
