import { type IDBPDatabase, openDB } from 'idb';
import type { SecureStore } from './types';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

let opened: Promise<IDBPDatabase> | undefined;

function database(): Promise<IDBPDatabase> {
  opened ??= openDB('plenoro-secrets', 1, {
    upgrade(db) {
      db.createObjectStore('keys');
      db.createObjectStore('secrets');
    },
  });
  return opened;
}

/** A non-extractable encryption key, scoped to this origin. */
async function sealingKey(db: IDBPDatabase): Promise<CryptoKey> {
  const held: CryptoKey | undefined = await db.get('keys', 'seal');
  if (held) return held;
  const made = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another window may have stored a key in the meantime: the first one wins.
  await db.add('keys', made, 'seal').catch(() => {});
  return db.get('keys', 'seal');
}

/** Insecure contexts have no Web Crypto: secrets are kept in memory only. */
const untilClosed = new Map<string, string>();

export const secureStore: SecureStore = {
  async get(key) {
    if (!globalThis.crypto?.subtle) return untilClosed.get(key);
    const db = await database();
    const sealed: Sealed | undefined = await db.get('secrets', key);
    if (!sealed) return undefined;
    const data = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: sealed.iv },
      await sealingKey(db),
      sealed.data,
    );
    return new TextDecoder().decode(data);
  },
  async set(key, value) {
    if (!globalThis.crypto?.subtle) {
      untilClosed.set(key, value);
      return;
    }
    const db = await database();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await sealingKey(db),
      new TextEncoder().encode(value),
    );
    await db.put('secrets', { iv, data } satisfies Sealed, key);
  },
  async remove(key) {
    untilClosed.delete(key);
    if (globalThis.crypto?.subtle) await (await database()).delete('secrets', key);
  },
};
