/*
 * Serializes components generically, using the static `schema` of their class to write and read
 * the whole state as one JSON value under `DEFAULT_KEY`. `registerComponent` connects both
 * directions to the registry, and both first check that the serializer's version is supported.
 */
import type { Component, ComponentClass } from './Component';
import type { JsonDeserializer } from './serializer/JsonDeserializer';
import { DEFAULT_KEY, type JsonSerializer } from './serializer/JsonSerializer';
import { registryInstance } from './serializer/SerializerRegistry';
import { assertSupported } from './serializer/SerializerVersions';

/** A component class whose constructor takes its state. */
type StatefulClass<C extends Component> = Pick<ComponentClass, 'className' | 'schema'> &
  (new (
    state: never,
  ) => C);

/** Writes the whole state of a component. */
export function serializeComponent(serializer: JsonSerializer, component: Component): void {
  assertSupported(serializer);
  // The schema is looked up on the instance's own class, so one function serves every class
  // registered this way.
  const { schema } = component.constructor as unknown as ComponentClass;
  serializer.serializeJson(DEFAULT_KEY, component._state, schema);
}

export function deserializeComponent<C extends Component>(
  deserializer: JsonDeserializer,
  componentClass: StatefulClass<C>,
  factory?: (state: C['_state']) => C,
): C {
  assertSupported(deserializer);
  const state = deserializer.deserializeJson({}, DEFAULT_KEY, componentClass.schema);
  // A factory replaces the constructor call, for callers that build the instance differently.
  // Without one, the constructor must accept the state as its only required argument.
  return factory ? factory(state) : new componentClass(state as never);
}

export function makeComponentDeserializerFor<C extends Component>(componentClass: StatefulClass<C>) {
  return (deserializer: JsonDeserializer): C => deserializeComponent(deserializer, componentClass);
}

/** Registers a component class that is serialized as its state. */
export function registerComponent<C extends Component>(componentClass: StatefulClass<C>): void {
  registryInstance.register(componentClass, serializeComponent, makeComponentDeserializerFor(componentClass));
}
