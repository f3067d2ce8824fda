const ALPHABET = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ';
const BASE = BigInt(ALPHABET.length);

/** @public */
export const UUID_V4_REGEX = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;
export const SHORT_ID_REGEX = /^[0-9a-z]{22}$/i;

/** @public */
export const generateErrorMessage = (value: unknown) =>
  `${value} incorrect value, please verify based on uuid/base62 specs`;

/** Encodes a space id as the 22-character id used in links. Throws a string unless given a random UUID. */
export function encodeUuidToShortId(uuid: string): string {
  if (!UUID_V4_REGEX.test(uuid)) throw generateErrorMessage(uuid);
  let rest = BigInt(`0x${uuid.replaceAll('-', '')}`);
  let shortId = '';
  for (; rest > 0n; rest /= BASE) shortId = ALPHABET[Number(rest % BASE)] + shortId;
  return shortId.padStart(22, '0');
}

export function decodeShortIdToUuid(shortId: string): string {
  if (!SHORT_ID_REGEX.test(shortId)) throw generateErrorMessage(shortId);
  let value = 0n;
  for (const digit of shortId) value = value * BASE + BigInt(ALPHABET.indexOf(digit));
  const hex = value.toString(16).padStart(32, '0').slice(-32);
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
