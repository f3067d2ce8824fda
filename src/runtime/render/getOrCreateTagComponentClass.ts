/*
 * Creates marker classes on demand, with the serializer registry as their only store, so repeated
 * calls with one name share a class.
 */
import type { Component } from '../scene/Component';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { simpleComponent } from './simpleComponent';

type TagComponentClass = (new () => Component) & { readonly className: string };

/** Returns a stateless tag component class, used to query entities. */
export function getOrCreateTagComponentClass(name: string): TagComponentClass {
  const className = `${name}_TagComponent`;
  const known = registryInstance._findByName(className);
  if (known) return known.type as unknown as TagComponentClass;

  const tagClass = simpleComponent(className, {});
  // A tag has no data, so nothing is written and reading just constructs an instance.
  registryInstance.register(
    tagClass,
    () => {},
    () => new tagClass(),
  );
  return tagClass;
}
