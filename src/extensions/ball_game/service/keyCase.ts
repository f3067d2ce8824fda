import { isRecord } from '#/core/isRecord';
import { gameLog } from '../gameLog';

const WORDS = /[A-Z]{2,}(?=[A-Z][a-z]+|\b)|[A-Z]?[a-z]+\d*|[A-Z]|\d+/g;

/** Parses JSON and converts every object key to camel case. */
export function jsonToCamelObjectKeysOnly(json: string): unknown {
  return mapKeys(JSON.parse(json), (key) => key.replace(/[-_]([a-z\d])/gi, (_, next) => next.toUpperCase()));
}

/** Returns JSON in which every object key is in snake case. */
export function objectToSnakeJSONKeysOnly(record: object): string {
  return JSON.stringify(mapKeys(JSON.parse(JSON.stringify(record)), toSnakeCase));
}

function toSnakeCase(key: string): string {
  const words = key.match(WORDS);
  if (!words) gameLog.error(`failed to convert to snake case: ${key}`);
  return words?.join('_').toLowerCase() ?? '';
}

function mapKeys(value: unknown, convert: (key: string) => string): unknown {
  if (Array.isArray(value)) return value.map((item) => mapKeys(item, convert));
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [convert(key), mapKeys(item, convert)]),
  );
}
