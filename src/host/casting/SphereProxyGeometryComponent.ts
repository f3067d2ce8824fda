import { Component, registryInstance } from '#/runtime';

/** An invisible sphere that lets raycasts hit an entity without geometry. */
export class SphereProxyGeometryComponent extends Component<{
  /** Scales with the entity. */
  radius: number;
}> {
  static readonly className = 'SphereProxyGeometryComponent';
}

registryInstance.register(
  SphereProxyGeometryComponent,
  (serializer, component) => serializer.serializeNumber('radius', component._state.radius),
  (deserializer) => new SphereProxyGeometryComponent({ radius: deserializer.deserializeNumber('radius') }),
);
