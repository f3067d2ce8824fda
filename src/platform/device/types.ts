export type OS = 'android' | 'ios' | 'web';

/** What the device says of itself. */
export interface Device {
  readonly os: OS;
  /** The version of the system: a number on Android, a text elsewhere. */
  readonly osVersion: string | number;
  /** What its owner or its maker calls it, "" when unknown. */
  name(): string;
  /** The maker's name of the model, for example "iPhone 11". */
  model(): string;
  systemName(): string;
  systemVersion(): string;
  /** The same through all starts of this installation. */
  id(): Promise<string>;
  userAgent(): Promise<string>;
  isEmulator(): Promise<boolean>;
  bundleID(): string;
  appVersion(): string;
  buildNumber(): string;
  /** Two letters, "" when unknown. */
  country(): string;
}
