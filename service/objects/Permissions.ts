import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { Store } from '../store/Store';

/** Signs addresses, so that whoever was given one may use it and nobody can make one up. */
export class Permissions {
  private readonly key: string;

  constructor(private readonly store: Store) {
    this.key = store.setting('permissionKey', () => randomBytes(32).toString('hex'));
  }

  /** A signature of what is permitted; `until` is a time in milliseconds. */
  sign(...permitted: Array<string | number>): string {
    return createHmac('sha256', this.key).update(JSON.stringify(permitted)).digest('base64url');
  }

  allows(signature: string | null, ...permitted: Array<string | number>): boolean {
    const given = Buffer.from(signature ?? '');
    const right = Buffer.from(this.sign(...permitted));
    return given.length === right.length && timingSafeEqual(given, right);
  }

  isOver(until: number): boolean {
    return !(until > this.store.now());
  }
}
