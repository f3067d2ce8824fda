import { Component, registryInstance } from '#/runtime';
import { readVec3, Vec3, writeVec3 } from './engineTypes';

export interface KineticState {
  velocity: Vec3;
  angularVelocity: Vec3;
}

/** The velocities of a physics body. */
export class KineticComponent extends Component<KineticState> {
  static readonly className = 'KineticComponent';

  constructor(state: KineticState = { velocity: new Vec3(), angularVelocity: new Vec3() }) {
    super(state);
  }
}

registryInstance.register(
  KineticComponent,
  (serializer, component) => {
    writeVec3(serializer, component.state().velocity, 'v');
    writeVec3(serializer, component.state().angularVelocity, 'av');
  },
  (deserializer, component = new KineticComponent()) => {
    const { velocity, angularVelocity } = component.getMutableState();
    velocity.copy(readVec3(deserializer, 'v'));
    angularVelocity.copy(readVec3(deserializer, 'av'));
    return component;
  },
);
