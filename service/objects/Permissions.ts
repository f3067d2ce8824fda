import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Store } from '../store/Store';

/** Signs and verifies upload URLs. */
export class Permissions {
  private readonly key: string;

  constructor(private readonly store: Store) {
    this.key = store.setting('permissionKey', () => randomBytes(32).toString('hex'));
  }

  /** Returns an HMAC of the values that identify the permitted operation. */
  sign(...permitted: Array<string | number>): string {
    return createHmac('sha256', this.key).update(JSON.stringify(permitted)).digest('base64url');
  }

  allows(signature: string | null, ...permitted: Array<string | number>): boolean {
    const given = Buffer.from(signature ?? '');
    const expected = Buffer.from(this.sign(...permitted));
    return given.length === expected.length && timingSafeEqual(given, expected);
  }

  isExpired(until: number): boolean {
    return !(until > this.store.now());
  }
}
