import { logUnserializable } from './logUnserializable';
import { SerializationError } from './SerializationError';
import { type Class, registryInstance, type StoredClass } from './SerializerRegistry';
import { SerializerVersions } from './SerializerVersions';

export type Fields = Record<string, unknown>;

/** Serializer output, ready to be embedded in a message. */
export interface Encoded {
  version: number;
  data: Fields;
}

/** A value whose type plain JSON would lose. */
export interface Typed {
  /** The class name. */
  $: string;
  v: unknown;
}

/** The key of a component's whole state. */
export const DEFAULT_KEY = '_';

/** JSON has no NaN and no infinity; they are written as strings. */
const writeNumber = (value: number | null | undefined) =>
  typeof value === 'number' && !Number.isFinite(value) ? String(value) : value;

/**
 * Writes objects into one tree of plain values, which is stringified in a single step. One serializer may write many
 * objects; a second one under the same key replaces the first.
 */
export class JsonSerializer {
  private readonly root: Fields = {};
  /** The output fields of the object currently being written. */
  private fields = this.root;
  /** True inside a component's state, where an unserializable value is skipped instead of throwing. */
  private isLenient = false;

  constructor(readonly version: number = SerializerVersions.current) {}

  encode(): string {
    return JSON.stringify({ version: this.version, data: this.root });
  }

  getEncodeObj(): Encoded {
    return { version: this.version, data: { ...this.root } };
  }

  serializeNumber(key: string, value: number | null | undefined): void {
    this.fields[key] = writeNumber(value);
  }

  /** Null and undefined are omitted. */
  serializeString(key: string, value: string | null | undefined): void {
    this.fields[key] = value ?? undefined;
  }

  serializeBoolean(key: string, value: boolean | undefined): void {
    this.fields[key] = value;
  }

  /** Omits the type, so the class must be passed when deserializing. */
  serializeNonPrimitive(key: string, object: object): void {
    this.fields[key] = this.write(object, registryInstance._findByClass(object.constructor));
  }

  /** Serializes any value together with its type. */
  serializeAny(key: string, value: unknown): void {
    this.fields[key] = this.writeAny(value);
  }

  serializeNumberArray(key: string, values: ArrayLike<number>): void {
    this.fields[key] = Array.from(values, writeNumber);
  }

  serializeStringArray(key: string, values: readonly string[]): void {
    this.fields[key] = values.slice();
  }

  serializeNonPrimitiveArray<T>(key: string, objects: readonly T[], type: Class<T>): void {
    const stored = registryInstance._findByClass(type);
    this.fields[key] = objects.map((object) => this.write(object, stored));
  }

  serializeNumberNonPrimitiveMap<T>(
    key: string,
    map: ReadonlyMap<number, T>,
    type: Class<T>,
    accept?: (object: T) => boolean,
  ): void {
    this.fields[key] = this.writeMap(map, type, accept);
  }

  serializeStringNonPrimitiveMap<T>(key: string, map: ReadonlyMap<string, T>, type: Class<T>): void {
    this.fields[key] = this.writeMap(map, type);
  }

  /**
   * Serializes an object whose keys are the class names of its values. An unserializable value is logged and skipped.
   */
  serializeKeyAsValueTypeMap<T>(
    key: string,
    record: Readonly<Record<string, T>>,
    accept?: (object: T) => boolean,
  ): void {
    const written: Fields = {};
    for (const className in record) {
      const object = record[className] as T;
      if (accept && !accept(object)) continue;
      try {
        const stored = registryInstance._findByName(className);
        if (!stored) throw new SerializationError(`No class is registered as ${className}`);
        written[className] = this.write(object, stored);
      } catch (error) {
        logUnserializable(error);
      }
    }
    this.fields[key] = written;
  }

  /**
   * Serializes a plain object. It may contain instances of registered classes, arrays, maps, sets and typed arrays at
   * any depth. Fields that equal the schema's defaults are written too, so stored scenes survive a change of the
   * defaults.
   */
  serializeJson(key: string, record: object, _schema?: object): void {
    const { isLenient } = this;
    this.isLenient = true;
    try {
      this.fields[key] = this.writeAny(record);
    } finally {
      this.isLenient = isLenient;
    }
  }

  private write(object: unknown, stored: StoredClass | undefined): unknown {
    if (!stored) return this.writeAny(object);
    const outer = this.fields;
    const fields: Fields = {};
    this.fields = fields;
    try {
      stored.write(this, object as never);
    } finally {
      this.fields = outer;
    }
    return fields;
  }

  /** Alternating keys and values: an object would reorder numeric keys and has inherited ones. */
  private writeMap<K, T>(map: ReadonlyMap<K, T>, type: Class<T>, accept?: (object: T) => boolean): unknown[] {
    const stored = registryInstance._findByClass(type);
    const entries: unknown[] = [];
    map.forEach((object, key) => {
      if (!accept || accept(object)) entries.push(key, this.write(object, stored));
    });
    return entries;
  }

  private writeAny(value: unknown): unknown {
    if (typeof value === 'number') return Number.isFinite(value) ? value : typed('number', String(value));
    if (value === undefined) return UNDEFINED;
    if (typeof value === 'bigint') return this.skipUnserializable(BigInt);
    if (typeof value !== 'object' || value === null) return value;
    if (Array.isArray(value)) return value.map(this.writeAny, this);

    const stored = registryInstance._findByClass(value.constructor);
    if (stored) return typed(stored.className, this.write(value, stored));
    if (isPlainObject(value)) {
      const written: Fields = {};
      for (const key in value) written[key] = this.writeAny(value[key]);
      return '$' in value ? typed('record', written) : written;
    }
    if (value instanceof Map) return typed('Map', Array.from(value, this.writeAny, this));
    if (value instanceof Set) return typed('Set', Array.from(value, this.writeAny, this));
    for (const [name, type] of TYPED_ARRAYS) {
      if (value instanceof type) return typed(name, Array.from(value, writeNumber));
    }
    return this.skipUnserializable(value.constructor);
  }

  private skipUnserializable(type: { name: string } | undefined): undefined {
    const error = new SerializationError(
      `Cannot serialize an instance of an unregistered class: ${type?.name}`,
    );
    if (!this.isLenient) throw error;
    logUnserializable(error);
  }
}

export const TYPED_ARRAYS = new Map(
  Object.entries({
    Float32Array,
    Float64Array,
    Int8Array,
    Int16Array,
    Int32Array,
    Uint8Array,
    Uint8ClampedArray,
    Uint16Array,
    Uint32Array,
  }),
);

/** JSON drops undefined fields, so they are written explicitly. */
const UNDEFINED = typed('undefined', undefined);

function typed(className: string, v: unknown): Typed {
  return { $: className, v };
}

/** Whether a value is a plain object, also one from another realm such as an iframe. */
function isPlainObject(value: object): value is Fields {
  const prototype = Object.getPrototypeOf(value);
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}
