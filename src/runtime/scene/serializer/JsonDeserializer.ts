/*
 * Turns the plain tree of a parsed payload back into values and instances. Decoding checks the
 * envelope and makes its data object the current set of fields, in which the deserialize methods
 * then look up their keys. For a registered class that set is swapped for the nested object while
 * the class's own reader runs against this same instance, and is put back afterwards, so readers
 * can nest to any depth. Values that carry their type in a `$` field need no class from the
 * caller. A wrong shape throws, while an unknown class name is only recorded in the errors.
 */
import { type Encoded, type Fields, TYPED_ARRAYS, type Typed } from './JsonSerializer';
import { SerializationError } from './SerializationError';
import { type Class, registryInstance, type StoredClass } from './SerializerRegistry';
import { SerializerVersions } from './SerializerVersions';

/** Reads the output of a `JsonSerializer`. An instance can be reused for many payloads. */
export class JsonDeserializer {
  /** The format version of the current payload. */
  version: number = SerializerVersions.current;
  /** One message per object that was skipped because its class is not registered. */
  errors: string[] = [];
  /**
   * The object in which keys are looked up at the moment: the payload's data, or a nested object
   * while its class's reader runs.
   */
  private fields: Fields = {};

  decode(json: string): void {
    this.decodeFromObj(JSON.parse(json));
  }

  decodeFromObj(content: unknown): void {
    const { version, data } = asObject(content, 'the payload') as Partial<Encoded>;
    if (typeof version !== 'number')
      throw new SerializationError('A payload without a version cannot be read');
    // This check and the one of the version come before the first assignment, so a payload that
    // fails them leaves the previous one readable.
    this.fields = asObject(data, 'data');
    this.version = version;
    this.errors = [];
  }

  deserializeNumber(key: string): number;
  deserializeNumber(key: string, optional: boolean): number | undefined;
  deserializeNumber(key: string, optional?: boolean): number | undefined {
    const value = this.fields[key];
    // Null counts as missing because the serializer writes a null number as null. Without
    // `optional` both null and a missing key throw.
    if (optional && (value === undefined || value === null)) return undefined;
    return asNumber(value, key);
  }

  deserializeString(key: string): string;
  deserializeString(key: string, optional: boolean): string | undefined;
  deserializeString(key: string, optional?: boolean): string | undefined {
    const value = this.fields[key];
    if (typeof value === 'string') return value;
    if (optional && (value === undefined || value === null)) return undefined;
    throw unexpected(key, 'a string');
  }

  deserializeBoolean(key: string): boolean {
    const value = this.fields[key];
    if (typeof value !== 'boolean') throw unexpected(key, 'true or false');
    return value;
  }

  /**
   * The class comes from the caller because the payload does not name it here. If it is not
   * registered, the value is read by its own structure and `existing` is ignored.
   */
  deserializeNonPrimitive<T>(key: string, type: Class<T>, existing?: T): T {
    return this.read(this.fields[key], key, registryInstance._findByClass(type), existing) as T;
  }

  deserializeAny(key: string): unknown {
    return this.readAny(this.fields[key]);
  }

  // Methods that fill a container leave it unchanged if the key is missing.

  deserializeNumberArray(out: number[], key: string): void {
    this.readArray(out, key, asNumber);
  }

  deserializeStringArray(out: string[], key: string): void {
    this.readArray(out, key, (value) => {
      if (typeof value !== 'string') throw unexpected(key, 'strings');
      return value;
    });
  }

  deserializeNonPrimitiveArray<T>(out: T[], key: string, type: Class<T>): void {
    const stored = registryInstance._findByClass(type);
    this.readArray(out, key, (value) => this.read(value, key, stored) as T);
  }

  deserializeNumberNonPrimitiveMap<T>(out: Map<number, T>, key: string, type: Class<T>): void {
    this.readMap('number', out, key, type);
  }

  deserializeStringNonPrimitiveMap<T>(out: Map<string, T>, key: string, type: Class<T>): void {
    this.readMap('string', out, key, type);
  }

  deserializeKeyAsValueTypeMap<T>(out: Record<string, T>, key: string): void {
    const value = this.fields[key];
    if (value === undefined) return;
    const object = asObject(value, key);
    for (const className in object) {
      const stored = this.findClass(className);
      // An unknown name costs only its own entry, but a known class whose value has the wrong
      // shape throws and ends the loop.
      if (stored) out[className] = this.read(object[className], className, stored) as T;
    }
  }

  /**
   * Merges only the top level: `{ a: 1, b: 2 }` filled from `{ b: 3 }` becomes `{ a: 1, b: 3 }`,
   * whereas a nested object is replaced as a whole.
   */
  deserializeJson<T extends object>(out: T, key: string, _schema?: object): T {
    const value = this.fields[key];
    return value === undefined ? out : Object.assign(out, this.readAny(value));
  }

  private readArray<T>(out: T[], key: string, read: (value: unknown, key: string) => T): void {
    const value = this.fields[key];
    if (value === undefined) return;
    const array = asArray(value, key);
    // Drops surplus elements of a longer array, so that the caller's array can be reused.
    out.length = array.length;
    for (let i = 0; i < array.length; i++) out[i] = read(array[i], key);
  }

  /**
   * Reads alternating keys and values, such as `[7, {...}, 9, {...}]`. Unlike an array, the map is
   * not emptied first: entries whose keys are absent from the payload stay.
   */
  private readMap<K, T>(keyType: 'number' | 'string', out: Map<K, T>, key: string, type: Class<T>): void {
    const value = this.fields[key];
    if (value === undefined) return;
    const stored = registryInstance._findByClass(type);
    const array = asArray(value, key);
    for (let i = 0; i < array.length; i += 2) {
      if (typeof array[i] !== keyType) throw unexpected(key, `keys of type ${keyType}`);
      out.set(array[i] as K, this.read(array[i + 1], key, stored) as T);
    }
  }

  private read(value: unknown, key: string, stored: StoredClass | undefined, existing?: unknown): unknown {
    if (!stored) return this.readAny(value);
    const outer = this.fields;
    this.fields = asObject(value, key);
    try {
      return stored.read(this, existing as never);
    } finally {
      // Also runs when the reader throws; otherwise a caller that catches the error would look up
      // its next keys in the nested object.
      this.fields = outer;
    }
  }

  private readAny(value: unknown): unknown {
    if (typeof value !== 'object' || value === null) return value;
    if (Array.isArray(value)) return value.map(this.readAny, this);
    // A plain object with a `$` field of its own is wrapped as a `record` by the serializer, so in
    // its output `$` marks a typed value.
    if ('$' in value) return this.readTyped(value as Typed);
    return this.readObject(value as Fields);
  }

  private readObject(object: Fields): Fields {
    const read: Fields = {};
    for (const key in object) {
      // Assigning it would change the object's prototype.
      if (key !== '__proto__') read[key] = this.readAny(object[key]);
    }
    return read;
  }

  private readTyped({ $: className, v }: Typed): unknown {
    if (className === 'undefined') return undefined;
    if (className === 'number') return Number(v);
    // Calls `readObject` directly, since `readAny` would take the `$` inside for a type again. `{
    // $: 'Vector3', v: 1 }` arrives as `{ $: 'record', v: { $: 'Vector3', v: 1 } }`.
    if (className === 'record') return this.readObject(asObject(v, className));
    if (className === 'Map') return new Map(this.readAny(asArray(v, className)) as [unknown, unknown][]);
    if (className === 'Set') return new Set(this.readAny(asArray(v, className)) as unknown[]);
    const TypedArray = TYPED_ARRAYS.get(className);
    if (TypedArray) return TypedArray.from(asArray(v, className).map((value) => asNumber(value, className)));
    const stored = this.findClass(className);
    // For an unknown class the result is undefined and its content is not looked at.
    return stored && this.read(v, className, stored);
  }

  private findClass(className: string): StoredClass | undefined {
    const stored = registryInstance._findByName(className);
    if (!stored) this.errors.push(`No class is registered as ${className}`);
    return stored;
  }
}

/**
 * Returns the error instead of throwing it, so that the `throw` at the call site lets TypeScript
 * narrow the checked value.
 */
function unexpected(key: string, expected: string): SerializationError {
  return new SerializationError(`Expected ${expected} under "${key}"`);
}

function asNumber(value: unknown, key: string): number {
  if (typeof value === 'number') return value;
  // NaN and ±Infinity are serialized as strings.
  if (typeof value === 'string') return Number(value);
  throw unexpected(key, 'a number');
}

function asArray(value: unknown, key: string): unknown[] {
  if (!Array.isArray(value)) throw unexpected(key, 'an array');
  return value;
}

function asObject(value: unknown, key: string): Fields {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw unexpected(key, 'an object');
  return value as Fields;
}
