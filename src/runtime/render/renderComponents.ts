/*
 * Defines the component classes for shapes, loaded models, lights and render settings, and
 * registers them for serialization. Classes whose fields all have flat defaults are built with
 * `simpleComponent`, which supplies the constructor and a positional `create`. The others extend
 * `Component` directly, because they require state, own nested objects or convert their input.
 * They hold data only; nothing here draws.
 */
import { Vector3 } from 'three';
import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';
import { registryInstance } from '../scene/serializer/SerializerRegistry';
import { SHAPES } from './shapes';
import { simpleComponent } from './simpleComponent';

const WHITE = 0xffffff;

// Primitive shapes.

export class PlaneGeometryComponent extends simpleComponent('PlaneGeometryComponent', SHAPES.PLANE) {}

export class BoxGeometryComponent extends simpleComponent('BoxGeometryComponent', SHAPES.BOX) {
  /**
   * Repeats one size and one segment count in the key order of `SHAPES.BOX`, so `createCube(2)`
   * passes 2, 2, 2, 1, 1, 1.
   */
  static createCube(size = 1, segments = 1): BoxGeometryComponent {
    return BoxGeometryComponent.create(size, size, size, segments, segments, segments);
  }
}

export class SphereGeometryComponent extends simpleComponent('SphereGeometryComponent', SHAPES.SPHERE) {}
export class RingGeometryComponent extends simpleComponent('RingGeometryComponent', SHAPES.RING) {}
export class TorusGeometryComponent extends simpleComponent('TorusGeometryComponent', SHAPES.TORUS) {}
export class CylinderGeometryComponent extends simpleComponent(
  'CylinderGeometryComponent',
  SHAPES.CYLINDER,
) {}
/**
 * Takes the same five arguments as the cylinder, since both entries in `SHAPES` are one object.
 */
export class ConeGeometryComponent extends simpleComponent('ConeGeometryComponent', SHAPES.CONE) {}

// Other geometries.

/** Text in 3D. */
export class TextGeometryComponent extends simpleComponent('TextGeometryComponent', {
  text: '',
  font: 'Helvetica',
  extrusionDepth: 1,
}) {}

/** An arrow pointing along -Z, the forward direction. */
export class ArrowGeometryComponent extends Component<{ length: number; radius: number }> {
  static readonly className = 'ArrowGeometryComponent';
}

/**
 * Input form of positions, normals and texture coordinates. For the latter, x and y stand for u
 * and v; a missing z counts as 0 where three values are packed.
 */
interface Point {
  x: number;
  y: number;
  z?: number;
}

interface CustomGeometryState {
  /** x, y, z per vertex. `normals` has the same layout. */
  vertices: Float32Array;
  indices: Uint32Array;
  normals?: Float32Array;
  /** u, v of each vertex. */
  uvs?: Float32Array;
}

export class CustomGeometryComponent extends Component<CustomGeometryState> {
  static readonly className = 'CustomGeometryComponent';

  static create(
    vertices: readonly Point[],
    indices: readonly number[],
    normals?: readonly Point[],
    uvs?: readonly Point[],
  ): CustomGeometryComponent {
    // The input is copied into typed arrays, so later changes to the caller's arrays do not reach
    // the component.
    const state: CustomGeometryState = { vertices: pack(vertices, 3), indices: new Uint32Array(indices) };
    // Attributes that were not given are left out of the state rather than stored as undefined.
    if (normals) state.normals = pack(normals, 3);
    if (uvs) state.uvs = pack(uvs, 2);
    return new CustomGeometryComponent(state);
  }
}

/**
 * Flattens the points to `size` numbers each: with size 3, the point at index 1 fills elements 3
 * to 5. An empty list gives an empty array.
 */
function pack(points: readonly Point[], size: 2 | 3): Float32Array {
  const packed = new Float32Array(points.length * size);
  points.forEach(({ x, y, z = 0 }, i) => {
    packed.set(size === 3 ? [x, y, z] : [x, y], i * size);
  });
  return packed;
}

// Models and images loaded from files.

export class GLTFModelComponent extends Component<{
  /** A file URI, or the key of a model in the layer's asset library. */
  uri: string;
  scale: Vector3;
}> {
  static readonly className = 'GLTFModelComponent';

  /**
   * The scale vector is created on each call, so components built without one do not share a
   * mutable object. Given fields are spread last and win over the defaults.
   */
  constructor(state: { uri?: string; scale?: Vector3 } = {}) {
    super({ uri: '', scale: new Vector3(1, 1, 1), ...state });
  }
}

export class PLYModelComponent extends Component<{ uri: string }> {
  static readonly className = 'PLYModelComponent';
}

export class PLYMeshModelComponent extends simpleComponent('PLYMeshModelComponent', { uri: '' }) {}

export class GIFComponent extends Component<{ uri: string }> {
  static readonly className = 'GIFComponent';
}

// Lights. Colors are 24-bit RGB.

export class AmbientLightComponent extends simpleComponent('AmbientLightComponent', {
  color: WHITE,
  intensity: 0.5,
}) {}

/** Shines along the forward direction of its entity. */
export class DirectionalLightComponent extends Component<{ color: number; intensity: number }> {
  static readonly className = 'DirectionalLightComponent';
}

/**
 * Color and intensity have no defaults and must be passed; `distance` may be absent from the
 * state.
 */
export class PointLightComponent extends Component<{ color: number; intensity: number; distance?: number }> {
  static readonly className = 'PointLightComponent';
}

// Render settings.

export class RenderStateComponent extends simpleComponent('RenderStateComponent', { renderOrder: 0 }) {}

/** The space's atmosphere preset. */
export class AtmosphericComponent extends simpleComponent('AtmosphericComponent', { key: 'default' }) {}

/** Draws an outline around its entity. */
export class OutlineComponent extends Component {
  static readonly className = 'OutlineComponent';

  constructor() {
    super({});
  }
}

// There are no fields to store, so the writer adds nothing and the reader builds a fresh instance.
registryInstance.register(
  OutlineComponent,
  () => {},
  () => new OutlineComponent(),
);

// Runs once, when the module is first imported. `OutlineComponent` is absent because it is
// registered above with its own functions; a new class has to be added in one of the two places.
for (const componentClass of [
  PlaneGeometryComponent,
  BoxGeometryComponent,
  SphereGeometryComponent,
  RingGeometryComponent,
  TorusGeometryComponent,
  CylinderGeometryComponent,
  ConeGeometryComponent,
  TextGeometryComponent,
  ArrowGeometryComponent,
  CustomGeometryComponent,
  GLTFModelComponent,
  PLYModelComponent,
  PLYMeshModelComponent,
  GIFComponent,
  AmbientLightComponent,
  DirectionalLightComponent,
  PointLightComponent,
  RenderStateComponent,
  AtmosphericComponent,
]) {
  // The classes differ in their state types, so the type argument is widened to `Component` to let
  // one call accept them all.
  registerComponent<Component>(componentClass);
}
