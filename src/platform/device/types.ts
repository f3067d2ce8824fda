export type OS = 'android' | 'ios' | 'web';

/** Device information. */
export interface Device {
  readonly os: OS;
  /** OS version: a number on Android, a string elsewhere. */
  readonly osVersion: string | number;
  /** The device name; "" when unknown. */
  name(): string;
  /** The model name, such as "iPhone 11". */
  model(): string;
  systemName(): string;
  systemVersion(): string;
  /** Stable for this installation. */
  id(): Promise<string>;
  /** The browser's. "" on a phone, where only a web view knows it, and adds it by itself. */
  userAgent(): Promise<string>;
  isEmulator(): Promise<boolean>;
  bundleID(): string;
  appVersion(): string;
  buildNumber(): string;
  /** Two-letter country code; "" when unknown. */
  country(): string;
}
