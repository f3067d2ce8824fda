import { AnimationMixerComponent } from './render/AnimationMixerComponent';
import { AudioComponent, PositionalAudioComponent } from './render/AudioComponent';
import { CameraComponent } from './render/CameraComponent';
import { InstancedGeometryComponent } from './render/InstancedGeometryComponent';
import { MaterialComponent } from './render/MaterialComponent';
import { ParticleSystemComponent } from './render/ParticleSystemComponent';
import { ProceduralModelComponent } from './render/ProceduralModelComponent';
import * as renderComponents from './render/renderComponents';
import { VisibleComponent } from './render/VisibleComponent';
import type { Component, ComponentClass } from './scene/Component';
import { CoordinateSystemComponent } from './scene/CoordinateSystemComponent';
import { registerComponent } from './scene/componentSerializer';
import { registryInstance } from './scene/serializer/SerializerRegistry';
import { TransformComponent } from './scene/TransformComponent';

/** Referenced here to prevent tree shaking: each module registers its class on import. */
const BUILT_IN_COMPONENTS: readonly ComponentClass[] = [
  TransformComponent,
  CoordinateSystemComponent,
  CameraComponent,
  MaterialComponent,
  VisibleComponent,
  InstancedGeometryComponent,
  ParticleSystemComponent,
  ProceduralModelComponent,
  AnimationMixerComponent,
  AudioComponent,
  PositionalAudioComponent,
  ...Object.values(renderComponents),
];

/**
 * Registers component classes for deserialization; one missing class fails the whole scene. Call with all extension
 * classes before reading the first scene. Classes without a serializer get the default one.
 */
export function registerComponents(others: readonly ComponentClass[] = []): void {
  for (const componentClass of [...BUILT_IN_COMPONENTS, ...others]) {
    if (registryInstance._findByName(componentClass.className)) continue;
    registerComponent(componentClass as ComponentClass & (new (state: never) => Component));
  }
}
