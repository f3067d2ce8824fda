/*
 * Checks that values survive the way through the serializer, a JSON string and the deserializer,
 * and that hostile or later changed input does no harm. Most values go through `serializeAny`,
 * which stores the type next to the value, so the reading side names no class.
 */
import { Matrix4, Quaternion, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Transform } from '../Transform';
import { JsonDeserializer } from './JsonDeserializer';
import { JsonSerializer } from './JsonSerializer';

/**
 * Goes through real JSON text, because the object form would still hold values such as undefined
 * that stringifying drops.
 */
function roundTrip(write: (serializer: JsonSerializer) => void): JsonDeserializer {
  const serializer = new JsonSerializer();
  write(serializer);
  const deserializer = new JsonDeserializer();
  deserializer.decode(serializer.encode());
  return deserializer;
}

test.each<[string, unknown]>([
  ['undefined', undefined],
  ['null', null],
  ['a number', 4294901761],
  ['NaN', Number.NaN],
  ['an array', [1, 'two', null, undefined, [3]]],
  ['an object with a vector', { repeat: new Vector3(1, 2, 3), deep: { list: [new Quaternion(0, 1, 0, 0)] } }],
  ['an object that resembles a typed value', { $: 'Vector3', v: 1 }],
  ['typed arrays', { vertices: new Float32Array([0.5, 1]), indices: new Uint32Array([4294967295]) }],
  ['maps and sets', new Map([['a', new Set([1, Number.POSITIVE_INFINITY])]])],
  ['a transform', Transform.fromPosition(new Vector3(1, 2, 3))],
  ['a matrix', new Matrix4().makeTranslation(1, 2, 3)],
])('round-trips %s', (_, value) => {
  expect(roundTrip((s) => s.serializeAny('v', value)).deserializeAny('v')).toEqual(value);
});

test('untrusted names do not reach inherited properties', () => {
  const deserializer = new JsonDeserializer();
  // Built as text, since `__proto__` in an object literal would set the prototype, while
  // `JSON.parse` makes it an ordinary key.
  const content = (v: string) => `{"version":3,"data":{"v":${v}}}`;
  deserializer.decode(content('{"$":"constructor","v":{}}'));
  expect([deserializer.deserializeAny('v'), deserializer.errors.length]).toEqual([undefined, 1]);
  deserializer.decode(content('{"__proto__":{"isAdmin":true},"a":1}'));
  const object = deserializer.deserializeJson<{ isAdmin?: boolean }>({}, 'v');
  // The empty list also shows that decoding again discards the error of the previous payload.
  expect([object.isAdmin, object, deserializer.errors]).toEqual([undefined, { a: 1 }, []]);
});

test('an encoded object is unaffected by later writes', () => {
  const serializer = new JsonSerializer();
  serializer.serializeNumber('n', 1);
  const first = serializer.getEncodeObj();
  serializer.serializeNumber('n', 2);
  const deserializer = new JsonDeserializer();
  deserializer.decodeFromObj(first);
  // `getEncodeObj` copies the top level; if it shared the root, this would read 2.
  expect(deserializer.deserializeNumber('n')).toBe(1);
  expect(() => deserializer.deserializeNumber('m')).toThrow('"m"');
  expect(deserializer.deserializeNumber('m', true)).toBe(undefined);
});
