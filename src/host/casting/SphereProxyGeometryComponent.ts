import { Component, registryInstance } from '#/runtime';

/** Lets pointers hit an entity that has nothing else to hit: an invisible sphere around it. */
export class SphereProxyGeometryComponent extends Component<{
  /** Grows with the entity. */
  radius: number;
}> {
  static readonly className = 'SphereProxyGeometryComponent';
}

registryInstance.register(
  SphereProxyGeometryComponent,
  (serializer, component) => serializer.serializeNumber('radius', component._state.radius),
  (deserializer) => new SphereProxyGeometryComponent({ radius: deserializer.deserializeNumber('radius') }),
);
