import { Component } from '../scene/Component';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { Transform } from '../scene/Transform';

type Uniforms = Record<string, unknown>;

interface Instance {
  transform: Transform;
  /** Values for the `instancedUniforms` of the entity's material. */
  uniforms: Uniforms;
}

interface InstancedGeometryState {
  /** One for each slot, like the uniforms. */
  transforms: Transform[];
  uniforms: Uniforms[];
  /** Free slots. The last one is taken first. */
  unusedIDs: number[];
}

/** Draws the geometry of its entity many times. */
export class InstancedGeometryComponent extends Component<InstancedGeometryState> {
  static readonly className = 'InstancedGeometryComponent';

  constructor(state: InstancedGeometryState = { transforms: [], uniforms: [], unusedIDs: [] }) {
    super(state);
  }

  /** Keeps both records as they are, and answers the slot. */
  addInstance({ transform, uniforms }: Instance): number {
    const state = this.getMutableState();
    const slot = state.unusedIDs.pop() ?? state.transforms.length;
    state.transforms[slot] = transform;
    state.uniforms[slot] = uniforms;
    return slot;
  }

  removeInstance(slot: number): void {
    this.getMutableState().unusedIDs.push(slot);
  }

  /** The instance, for changing in place before the frame ends. */
  getMutableInstance(slot: number): Instance {
    const { transforms, uniforms } = this.getMutableState();
    return { transform: transforms[slot] as Transform, uniforms: uniforms[slot] as Uniforms };
  }
}

registryInstance.register(
  InstancedGeometryComponent,
  (serializer, component) => {
    const { transforms, uniforms, unusedIDs } = component._state;
    serializer.serializeNonPrimitiveArray('transforms', transforms, Transform);
    serializer.serializeNonPrimitiveArray('uniforms', uniforms, Object);
    serializer.serializeNumberArray('unusedIDs', unusedIDs);
  },
  (deserializer) => {
    const state: InstancedGeometryState = { transforms: [], uniforms: [], unusedIDs: [] };
    deserializer.deserializeNonPrimitiveArray(state.transforms, 'transforms', Transform);
    deserializer.deserializeNonPrimitiveArray(state.uniforms, 'uniforms', Object);
    deserializer.deserializeNumberArray(state.unusedIDs, 'unusedIDs');
    return new InstancedGeometryComponent(state);
  },
);
