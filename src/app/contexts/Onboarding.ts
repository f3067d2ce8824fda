import { store } from '#/platform/store';
import type { Store } from '#/platform/store/types';

const SEEN = 'SEEN';

/** The flag of the first-time notification prompt. */
export const ONBOARDING_KEY = 'FTUE';

/** Remembers on the device which first-time hints a user has seen. */
export class Onboarding {
  private static singleton?: Onboarding;

  static getSingleton(): Onboarding {
    Onboarding.singleton ??= new Onboarding(store);
    return Onboarding.singleton;
  }

  constructor(private readonly storage: Store) {}

  async check(key: string): Promise<boolean> {
    return (await this.storage.get(`ONBOARDING_${key}`)) === SEEN;
  }

  /** Marks the hint as seen, and returns whether it already was. */
  async checkAndSet(key: string): Promise<boolean> {
    const wasSeen = await this.check(key);
    await this.storage.set(`ONBOARDING_${key}`, SEEN);
    return wasSeen;
  }
}
