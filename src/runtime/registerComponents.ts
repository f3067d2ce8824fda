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

/** Named here, so that no bundler leaves one out: its module puts it into the registry. */
const OWN: readonly ComponentClass[] = [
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
 * Makes every component class readable: one that is missing has a whole stored scene refused. To be called before the
 * first scene is read, with the classes of everyone who brings some. Those without a stored form of their own get the
 * common one.
 */
export function registerComponents(others: readonly ComponentClass[] = []): void {
  for (const componentClass of [...OWN, ...others]) {
    if (registryInstance._findByName(componentClass.className)) continue;
    registerComponent(componentClass as ComponentClass & (new (state: never) => Component));
  }
}
