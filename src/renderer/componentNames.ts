/** The component classes that the native AR view renders. Only these are sent to it. */
export const NATIVE_COMPONENTS = [
  'TransformComponent',
  'CameraComponent',
  'VisibleComponent',
  'PlaneGeometryComponent',
  'SphereGeometryComponent',
  'BoxGeometryComponent',
  'TextGeometryComponent',
  'AnimationMixerComponent',
  'GLTFModelComponent',
  'PLYModelComponent',
  'MaterialComponent',
  'DirectionalLightComponent',
  'AmbientLightComponent',
  'PointLightComponent',
  'ParticleSystemComponent',
  'InstancedGeometryComponent',
] as const;

/** Every component class that this renderer knows. */
export const RENDERED_COMPONENTS = [
  ...NATIVE_COMPONENTS,
  'RingGeometryComponent',
  'TorusGeometryComponent',
  'CylinderGeometryComponent',
  'ConeGeometryComponent',
  'CustomGeometryComponent',
  'ProceduralModelComponent',
  'PLYMeshModelComponent',
  'OutlineComponent',
  'RenderStateComponent',
] as const;

export type RenderedComponent = (typeof RENDERED_COMPONENTS)[number];
