import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Store } from '../store/Store';

/** Signs and verifies upload URLs. */
export class UrlSigner {
  private readonly key: string;

  constructor(private readonly store: Store) {
    this.key = store.setting('permissionKey', () => randomBytes(32).toString('hex'));
  }

  /** Returns an HMAC of the values that identify the permitted operation. */
  sign(...permitted: Array<string | number>): string {
    return createHmac('sha256', this.key).update(JSON.stringify(permitted)).digest('base64url');
  }

  verify(signature: string | null, ...permitted: Array<string | number>): boolean {
    const actual = Buffer.from(signature ?? '');
    const expected = Buffer.from(this.sign(...permitted));
    return actual.length === expected.length && timingSafeEqual(actual, expected);
  }

  isExpired(expiresAt: number): boolean {
    return !(expiresAt > this.store.now());
  }
}
