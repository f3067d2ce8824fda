import type { JsonDeserializer } from './JsonDeserializer';
import type { JsonSerializer } from './JsonSerializer';
import { SerializationError } from './SerializationError';

export type Class<T = unknown> = abstract new (...args: never[]) => T;

/** Writes an object's fields. */
export type Writer<T> = (serializer: JsonSerializer, object: T) => void;

/** Creates an object from its fields, or fills the given one. */
type Reader<T> = (deserializer: JsonDeserializer, existing?: T) => T;

export interface StoredClass {
  readonly className: string;
  readonly type: Class;
  readonly write: Writer<never>;
  readonly read: (deserializer: JsonDeserializer, existing?: never) => unknown;
}

/** Registry of serializable classes. */
class SerializerRegistry {
  // Names come from stored scenes and other devices, so they are looked up in maps, never in plain objects.
  private readonly byName = new Map<string, StoredClass>();
  private readonly byClass = new Map<unknown, StoredClass>();

  /** Third-party classes have no `className`, so pass `name` for them. */
  register<T>(type: Class<T>, write: Writer<T>, read: Reader<T>, name?: string): void {
    const className = name ?? (type as { className?: string }).className;
    if (!className) throw new SerializationError(`A class without a className cannot be stored: ${type}`);
    const stored = { className, type, write, read };
    this.byName.set(className, stored);
    this.byClass.set(type, stored);
  }

  getClassByName(className: string): Class {
    const stored = this.byName.get(className);
    if (!stored) throw new SerializationError(`No class is registered as ${className}`);
    return stored.type;
  }

  _findByName(className: string): StoredClass | undefined {
    return this.byName.get(className);
  }

  _findByClass(type: unknown): StoredClass | undefined {
    return this.byClass.get(type);
  }
}

export const registryInstance = new SerializerRegistry();
