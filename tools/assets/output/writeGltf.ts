import { createRequire } from 'node:module';
import {
  type Accessor,
  type Animation,
  Document,
  type GLTF,
  type Material,
  type Node,
  NodeIO,
} from '@gltf-transform/core';
import { type BufferAttribute, Euler, Quaternion, Vector3 } from 'three';
import { mergeGeometries, mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { along, cycle, radians, type V3 } from '../kit/math';
import { type ClipRole, type Item, type Joint, type Motion, ORIGIN } from '../kit/motion';
import { type Finish, join, type Piece, Shape } from '../kit/Shape';
import { occlusion } from './occlusion';

export interface GltfOptions {
  /** The name of the clip that each role's motions go into. */
  clips?: Partial<Record<ClipRole, string>>;
  /** The length of the idle clip. */
  seconds?: number;
  /** Scales the model to this largest extent and stands it on y = 0. */
  size?: number;
  /** Bakes ambient occlusion into the vertex colours. */
  shaded?: boolean;
  /** The optional attributes to write; colours by default. */
  attributes?: Array<'color' | 'uv'>;
  /** Puts the buffer into a file of this name, with byte normals, instead of embedding it. */
  bufferName?: string;
}

const FINISHES: Record<
  Finish,
  { roughness: number; metallic?: number; blended?: true; doubleSided?: true; unlit?: true }
> = {
  gloss: { roughness: 0.34 },
  matt: { roughness: 0.85 },
  metal: { roughness: 0.28, metallic: 0.55 },
  leaf: { roughness: 0.75, doubleSided: true },
  glass: { roughness: 0.08, blended: true },
  glow: { roughness: 1, unlit: true },
  haze: { roughness: 1, unlit: true, blended: true, doubleSided: true },
};
const ONE_SHOT_SECONDS = 0.9;
const KEYS_PER_SECOND = 16;

const flatten = (item: Item): Array<Shape | Joint> => (Array.isArray(item) ? item.flatMap(flatten) : [item]);
const allShapes = (item: Item): Shape =>
  join(flatten(item).map((child) => (child instanceof Shape ? child : allShapes(child.items))));

/** Builds the document: one node per joint, one primitive per finish. */
class GltfBuilder {
  readonly document = new Document();
  private readonly buffer = this.document.createBuffer();
  private readonly materials = new Map<Finish, Material>();
  private readonly clips = new Map<string, Animation>();
  private readonly scale: number;
  private readonly shade: (part: Shape) => Shape;

  constructor(
    model: Item,
    private readonly options: GltfOptions,
  ) {
    const whole = allShapes(model);
    const floor = options.size ? whole.bounds.min.y : undefined;
    this.scale = options.size ? options.size / whole.size : 1;
    this.shade = options.shaded ? occlusion(whole, floor) : (part) => part;
    this.buffer.setURI(options.bufferName ?? 'model.bin');
    const scene = this.document.createScene().addChild(this.node([model], [0, floor ?? 0, 0]));
    this.document.getRoot().setDefaultScene(scene);
  }

  private node(items: Item[], pivot: V3): Node {
    const count = this.document.getRoot().listNodes().length;
    const node = this.document.createNode(count ? `joint_${count}` : 'model');
    const members = flatten(items);
    const shape = join(members.filter((member) => member instanceof Shape));
    if (shape.pieces.length) {
      const { pieces } = this.shade(shape).at(-pivot[0], -pivot[1], -pivot[2]).scale(this.scale);
      const mesh = this.document.createMesh();
      for (const finish of new Set(pieces.map((piece) => piece.finish))) {
        mesh.addPrimitive(
          this.primitive(pieces.filter((piece) => piece.finish === finish)).setMaterial(
            this.material(finish),
          ),
        );
      }
      node.setMesh(mesh);
    }
    for (const member of members) {
      if (member instanceof Shape) continue;
      const child = this.node(member.items, member.pivot);
      const offset = new Vector3(...member.pivot).sub(new Vector3(...pivot));
      const rest = this.sample(member.motions.idle ?? (() => ({})), 0, offset);
      child.setTranslation(rest.translation).setRotation(rest.rotation).setScale(rest.scale);
      if (rest.weights.length) child.getMesh()?.setWeights(rest.weights);
      for (const [role, motion] of Object.entries(member.motions))
        this.animate(child, role as ClipRole, motion, offset);
      node.addChild(child);
    }
    return node;
  }

  private primitive(pieces: Piece[]) {
    const { attributes = ['color'], bufferName } = this.options;
    const targets = cycle(pieces, 0).targets.map((_, i) =>
      mergeGeometries(pieces.map((piece) => cycle(piece.targets, i))),
    );
    const merged = new Shape(pieces).merged();
    for (const name of ['color', 'uv'] as const) if (!attributes.includes(name)) merged.deleteAttribute(name);
    const geometry = targets.length ? merged : mergeVertices(merged, new Shape(pieces).size * 1e-5);
    const read = (name: string, from = geometry) => new Float32Array(from.getAttribute(name).array);
    const positions = read('position');
    const normals = bufferName
      ? this.accessor(
          'VEC3',
          Int8Array.from(read('normal'), (value) => Math.round(value * 127)),
        ).setNormalized(true)
      : this.accessor('VEC3', read('normal'));
    const primitive = this.document
      .createPrimitive()
      .setIndices(this.accessor('SCALAR', new Uint16Array((geometry.index as BufferAttribute).array)))
      .setAttribute('POSITION', this.accessor('VEC3', positions))
      .setAttribute('NORMAL', normals);
    if (attributes.includes('color')) {
      const colors = Uint8Array.from(read('color'), (value) => Math.round(Math.min(1, value) * 255));
      primitive.setAttribute('COLOR_0', this.accessor('VEC4', colors).setNormalized(true));
    }
    if (attributes.includes('uv')) primitive.setAttribute('TEXCOORD_0', this.accessor('VEC2', read('uv')));
    for (const target of targets) {
      const offsets = read('position', target).map((value, i) => value - (positions[i] as number));
      primitive.addTarget(
        this.document.createPrimitiveTarget().setAttribute('POSITION', this.accessor('VEC3', offsets)),
      );
    }
    return primitive;
  }

  private material(finish: Finish): Material {
    const { roughness, metallic = 0, blended, doubleSided = false } = FINISHES[finish];
    const material = this.materials.get(finish) ?? this.document.createMaterial(finish);
    this.materials.set(finish, material);
    return material
      .setRoughnessFactor(roughness)
      .setMetallicFactor(metallic)
      .setDoubleSided(doubleSided)
      .setAlphaMode(blended ? 'BLEND' : 'OPAQUE');
  }

  private sample(motion: Motion, t: number, offset: Vector3) {
    const { move = ORIGIN, turn = ORIGIN, scale = 1, weights = [] } = motion(t);
    const euler = new Euler(radians(turn[0]), radians(turn[1]), radians(turn[2]), 'YXZ');
    return {
      translation: new Vector3(...move).add(offset).multiplyScalar(this.scale).toArray(),
      rotation: new Quaternion().setFromEuler(euler).toArray(),
      scale: (typeof scale === 'number' ? new Vector3().setScalar(scale) : new Vector3(...scale)).toArray(),
      weights,
    };
  }

  private animate(node: Node, role: ClipRole, motion: Motion, offset: Vector3): void {
    const name = this.options.clips?.[role];
    if (!name) return;
    const clip = this.clips.get(name) ?? this.document.createAnimation(name);
    this.clips.set(name, clip);
    const seconds = role === 'idle' ? (this.options.seconds ?? 3) : ONE_SHOT_SECONDS;
    const steps = Math.min(160, Math.max(32, Math.round(seconds * KEYS_PER_SECOND)));
    const keys = along(steps, (t) => this.sample(motion, t, offset));
    const input =
      clip.listSamplers()[0]?.getInput() ??
      this.accessor('SCALAR', new Float32Array(along(steps, (t) => t * seconds)));
    for (const [path, type] of [
      ['translation', 'VEC3'],
      ['rotation', 'VEC4'],
      ['scale', 'VEC3'],
      ['weights', 'SCALAR'],
    ] as const) {
      if (new Set(keys.map((key) => key[path].join())).size === 1) continue;
      const output = this.accessor(type, new Float32Array(keys.flatMap((key) => key[path])));
      const sampler = this.document.createAnimationSampler().setInput(input).setOutput(output);
      clip
        .addSampler(sampler)
        .addChannel(
          this.document.createAnimationChannel().setTargetNode(node).setTargetPath(path).setSampler(sampler),
        );
    }
  }

  private accessor(type: GLTF.AccessorType, array: Parameters<Accessor['setArray']>[0]): Accessor {
    return this.document.createAccessor().setType(type).setArray(array).setBuffer(this.buffer);
  }
}

interface Validator {
  validateString(
    json: string,
    options: { externalResourceFunction(): Promise<Uint8Array> },
  ): Promise<{ issues: { messages: Array<{ severity: number; message: string; pointer?: string }> } }>;
}

const validator = createRequire(import.meta.url)('gltf-validator') as Validator;

/** Serializes a model. Throws if the result is not valid glTF. */
export async function writeGltf(
  model: Item,
  options: GltfOptions = {},
): Promise<{ text: string; buffer: Buffer }> {
  const { json, resources } = await new NodeIO().writeJSON(new GltfBuilder(model, options).document);
  const buffer = Buffer.from(cycle(Object.values(resources), 0));
  json.asset = { version: '2.0', generator: 'Plenoro' };

  // These two extensions are mere declarations, which is not worth another library.
  const unlit = (json.materials ?? []).filter((material) => FINISHES[material.name as Finish].unlit);
  for (const material of unlit) material.extensions = { KHR_materials_unlit: {} };
  const required = options.bufferName ? ['KHR_mesh_quantization'] : [];
  const used = unlit.length ? [...required, 'KHR_materials_unlit'] : required;
  if (used.length) json.extensionsUsed = used;
  if (required.length) json.extensionsRequired = required;
  if (!options.bufferName) {
    json.buffers = [
      { byteLength: buffer.length, uri: `data:application/octet-stream;base64,${buffer.toString('base64')}` },
    ];
  }

  const text = JSON.stringify(json);
  const { issues } = await validator.validateString(text, {
    externalResourceFunction: async () => new Uint8Array(buffer),
  });
  const error = issues.messages.find((issue) => issue.severity === 0);
  if (error) throw new Error(`Invalid glTF at ${error.pointer}: ${error.message}`);
  return { text, buffer };
}
