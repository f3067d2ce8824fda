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
  /** Indexed by slot, like `uniforms`. */
  transforms: Transform[];
  uniforms: Uniforms[];
  /** Stack of free slots. */
  unusedIDs: number[];
}

/** Draws the geometry of its entity many times. */
export class InstancedGeometryComponent extends Component<InstancedGeometryState> {
  static readonly className = 'InstancedGeometryComponent';

  /** Cached JSON per slot, for `stateJson`. A missing entry means the slot is dirty. */
  private readonly transformJson: (string | undefined)[] = [];
  private readonly uniformsJson: (string | undefined)[] = [];

  constructor(state: InstancedGeometryState = { transforms: [], uniforms: [], unusedIDs: [] }) {
    super(state);
  }

  /** Stores both objects by reference and returns the slot. */
  addInstance({ transform, uniforms }: Instance): number {
    const state = this._state;
    const slot = state.unusedIDs.pop() ?? state.transforms.length;
    this.setSlotDirty(slot);
    state.transforms[slot] = transform;
    state.uniforms[slot] = uniforms;
    return slot;
  }

  removeInstance(slot: number): void {
    this._state.unusedIDs.push(slot);
    super.setDirty();
  }

  /** Returns the instance for in-place mutation during this frame. */
  getMutableInstance(slot: number): Instance {
    this.setSlotDirty(slot);
    const { transforms, uniforms } = this._state;
    return { transform: transforms[slot] as Transform, uniforms: uniforms[slot] as Uniforms };
  }

  /** Invalidates the whole cache, since any instance may have changed. */
  override setDirty(): void {
    this.transformJson.length = 0;
    this.uniformsJson.length = 0;
    super.setDirty();
  }

  /** Equals `JSON.stringify` of the state, but serializes only the instances that changed since the last call. */
  stateJson(): string {
    const { transforms, uniforms, unusedIDs } = this._state;
    const transformItems = joinCached(transforms, this.transformJson);
    const uniformsItems = joinCached(uniforms, this.uniformsJson);
    return `{"transforms":[${transformItems}],"uniforms":[${uniformsItems}],"unusedIDs":[${unusedIDs}]}`;
  }

  private setSlotDirty(slot: number): void {
    this.transformJson[slot] = undefined;
    this.uniformsJson[slot] = undefined;
    super.setDirty();
  }
}

function joinCached(values: readonly object[], cache: (string | undefined)[]): string {
  // Concatenation copies the characters once, when the whole message is read; `join` would copy them here too.
  let json = '';
  for (let i = 0; i < values.length; i++) {
    cache[i] ??= (i > 0 ? ',' : '') + JSON.stringify(values[i] ?? null);
    json += cache[i];
  }
  return json;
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
