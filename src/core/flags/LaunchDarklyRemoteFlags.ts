/*
 * Adapts the platform's flag client to the interface that `FlagsManager` consumes. `initialize`
 * must resolve before user changes are passed on, while variations and listeners go straight to
 * the client at any time.
 */
import { remoteFlags } from '#/platform/remoteFlags';
import { settings } from '../config/settings';
import { AppConfig } from '../config/stackenv';
import type { FlagUser, RemoteFlags } from './FlagsManager';

/** `RemoteFlags` backed by the flag service. */
export class LaunchDarklyRemoteFlags implements RemoteFlags {
  private initialized = false;

  async initialize(user: FlagUser): Promise<void> {
    await remoteFlags.configure(
      { mobileKey: AppConfig.LAUNCH_DARKLY_MOBILE_KEY, url: settings.flagsUrl },
      user,
    );
    // Set only after `configure` has resolved. If it rejects, `setUserProperties` keeps dropping
    // users.
    this.initialized = true;
  }

  setUserProperties(user: FlagUser): void {
    if (this.initialized) remoteFlags.identify(user);
  }

  /**
   * The type of the default picks the typed call, so 80 is read as a float and `false` as a
   * boolean. `FlagsManager` catches a rejection and treats the flag as unset.
   */
  async variation(name: string, defaultValue: unknown): Promise<unknown> {
    switch (typeof defaultValue) {
      case 'number':
        return remoteFlags.floatVariation(name, defaultValue);
      case 'boolean':
        return remoteFlags.boolVariation(name, defaultValue);
      case 'string':
        return remoteFlags.stringVariation(name, defaultValue);
      default:
        throw new Error('Only number, string, and boolean are supported');
    }
  }

  registerListener(name: string, listener: () => void): void {
    remoteFlags.addListener(name, listener);
  }

  unregisterListener(name: string, listener: () => void): void {
    remoteFlags.removeListener(name, listener);
  }

  close(): void {}
}
