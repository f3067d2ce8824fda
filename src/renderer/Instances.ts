import {
  type BufferGeometry,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  type Mesh,
  Quaternion,
  Vector3,
} from 'three';
import { attributeName } from './instanceAttributes';
import { arrayOf, numberOf, objectOf, readTransform, type State } from './states';

const SIZES: Readonly<Record<string, number>> = { float: 1, vec2: 2, vec3: 3, vec4: 4 };
const AXES = ['x', 'y', 'z', 'w'] as const;

const scratch = { position: new Vector3(), quaternion: new Quaternion(), scale: new Vector3() };
const matrix = new Matrix4();

/** Writes a value, and returns whether it changed. */
function write(array: Float32Array, index: number, value: number): boolean {
  const before = array[index];
  array[index] = value;
  return array[index] !== before;
}

/** Sends only the changed part: a stroke that grows repeats all its segments in every frame. */
function upload(attribute: InstancedBufferAttribute, from: number, to: number): void {
  if (to < from) return;
  attribute.addUpdateRange(from * attribute.itemSize, (to - from + 1) * attribute.itemSize);
  attribute.needsUpdate = true;
}

/** One mesh drawn once for each slot that is in use. */
export class Instances {
  mesh: InstancedMesh;
  private readonly unusedSlots = new Set<unknown>();

  /** `localMatrix` is the mesh's transform within its model. */
  constructor(
    private readonly source: Mesh,
    private readonly localMatrix: Matrix4,
    private uniforms: State,
  ) {
    this.mesh = this.createMesh(16);
  }

  /** Returns true if the mesh was replaced. */
  update(state: State, uniforms: State): boolean {
    const transforms = arrayOf(state.transforms);
    const fits = transforms.length <= this.mesh.instanceMatrix.count;
    const replaced = !fits || Object.keys(uniforms).join() !== Object.keys(this.uniforms).join();
    if (replaced) {
      this.dispose();
      this.uniforms = uniforms;
      this.mesh = this.createMesh(Math.max(this.mesh.instanceMatrix.count, transforms.length * 2));
    }
    this.unusedSlots.clear();
    for (const slot of arrayOf(state.unusedIDs)) this.unusedSlots.add(slot);
    this.mesh.count = this.writeMatrices(transforms);
    // The next ray cast computes it again.
    this.mesh.boundingSphere = null;
    for (const [name, type] of Object.entries(uniforms)) {
      this.writeUniform(name, SIZES[String(type)] ?? 3, arrayOf(state.uniforms), transforms.length);
    }
    return replaced;
  }

  dispose(): void {
    this.mesh.dispose();
    if (this.mesh.geometry !== this.source.geometry) this.mesh.geometry.dispose();
  }

  private createMesh(capacity: number): InstancedMesh {
    const names = Object.entries(this.uniforms);
    // Custom attributes need a separate geometry.
    const geometry: BufferGeometry = names.length ? this.source.geometry.clone() : this.source.geometry;
    for (const [name, type] of names) {
      const size = SIZES[String(type)] ?? 3;
      const attribute = new InstancedBufferAttribute(new Float32Array(capacity * size), size);
      geometry.setAttribute(attributeName(name, this.uniforms), attribute.setUsage(DynamicDrawUsage));
    }
    const mesh = new InstancedMesh(geometry, this.source.material, capacity);
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    // Instances, and the shaders that bend them, extend far beyond the bounds of the source mesh.
    mesh.frustumCulled = false;
    mesh.matrixAutoUpdate = false;
    return mesh;
  }

  /** Returns the number of instances to render. */
  private writeMatrices(transforms: readonly unknown[]): number {
    const { instanceMatrix } = this.mesh;
    const array = instanceMatrix.array as Float32Array;
    let from = Number.POSITIVE_INFINITY;
    let to = -1;
    let count = 0;
    for (let slot = 0; slot < transforms.length; slot++) {
      if (this.unusedSlots.has(slot)) continue;
      readTransform(transforms[slot], matrix, scratch).multiply(this.localMatrix);
      let changed = false;
      for (let i = 0; i < 16; i++) {
        changed = write(array, count * 16 + i, matrix.elements[i] as number) || changed;
      }
      if (changed) {
        from = Math.min(from, count);
        to = count;
      }
      count++;
    }
    upload(instanceMatrix, from, to);
    return count;
  }

  private writeUniform(name: string, size: number, values: readonly unknown[], slots: number): void {
    const attribute = this.mesh.geometry.getAttribute(
      attributeName(name, this.uniforms),
    ) as InstancedBufferAttribute;
    const array = attribute.array as Float32Array;
    let from = Number.POSITIVE_INFINITY;
    let to = -1;
    let count = 0;
    for (let slot = 0; slot < slots; slot++) {
      if (this.unusedSlots.has(slot)) continue;
      const value = objectOf(values[slot])[name];
      let changed = false;
      for (let i = 0; i < size; i++) {
        const axis = size === 1 ? value : objectOf(value)[AXES[i] as string];
        changed = write(array, count * size + i, numberOf(axis, 0)) || changed;
      }
      if (changed) {
        from = Math.min(from, count);
        to = count;
      }
      count++;
    }
    upload(attribute, from, to);
  }
}
