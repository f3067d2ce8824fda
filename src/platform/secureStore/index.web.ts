import type { IDBPDatabase } from 'idb';
import { lazyDatabase } from '../lazyDatabase';
import type { SecureStore } from './types';

interface Encrypted {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const database = lazyDatabase('plenoro-secrets', ['keys', 'secrets']);

/** A non-extractable encryption key, scoped to this origin. */
async function encryptionKey(db: IDBPDatabase): Promise<CryptoKey> {
  const stored: CryptoKey | undefined = await db.get('keys', 'seal');
  if (stored) return stored;
  const generated = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another window may have stored a key in the meantime: the first one wins.
  await db.add('keys', generated, 'seal').catch(() => {});
  return db.get('keys', 'seal');
}

/** Insecure contexts have no Web Crypto: secrets are kept in memory only. */
const inMemory = new Map<string, string>();

export const secureStore: SecureStore = {
  isPersistent: !!globalThis.crypto?.subtle,
  async get(key) {
    if (!globalThis.crypto?.subtle) return inMemory.get(key);
    const db = await database();
    const encrypted: Encrypted | undefined = await db.get('secrets', key);
    if (!encrypted) return undefined;
    const seal = await encryptionKey(db);
    // What cannot be decrypted is lost: the user signs in again.
    const data = await crypto.subtle
      .decrypt({ name: 'AES-GCM', iv: encrypted.iv }, seal, encrypted.data)
      .catch(() => undefined);
    return data && new TextDecoder().decode(data);
  },
  async set(key, value) {
    if (!globalThis.crypto?.subtle) {
      inMemory.set(key, value);
      return;
    }
    const db = await database();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await encryptionKey(db),
      new TextEncoder().encode(value),
    );
    await db.put('secrets', { iv, data } satisfies Encrypted, key);
  },
  async remove(key) {
    inMemory.delete(key);
    if (globalThis.crypto?.subtle) await (await database()).delete('secrets', key);
  },
};
