import { MODEL_PACK, MODEL_PACK_PATH } from '../../src/extensions/content/gltf_placer/modelPack';
import {
  component,
  entity,
  point,
  type SeedEntity,
  staticUrl,
  type Triple,
  tag,
  transform,
} from './storedScene';

const FOCUS_IN_EDIT = 1;

interface Placement {
  at: Triple;
  /** Rotation about the Y axis, in degrees. At 0 the object faces +Z. */
  yaw?: number;
  size?: number;
}

function placed({ at, yaw = 0, size = 1 }: Placement) {
  const half = (yaw * Math.PI) / 360;
  return {
    ...transform({
      position: at,
      quaternion: [0, Math.sin(half), 0, Math.cos(half)],
      scale: [size, size, size],
    }),
    ...component('VisibleComponent', { visible: true }),
  };
}

/** A catalog model, as the "Objects" extension places it. */
function model(category: keyof typeof MODEL_PACK, title: string, placement: Placement): SeedEntity {
  const entry = MODEL_PACK[category].find((candidate) => candidate.title === title);
  if (!entry) throw new Error(`The category ${category} has no model "${title}"`);
  const { gltfPath, scale = 1, animations } = entry;
  const clip = animations?.idle;
  return entity(
    title,
    placed(placement),
    component('GLTFModelComponent', {
      uri: staticUrl(MODEL_PACK_PATH + gltfPath),
      scale: { $: 'Vector3', v: point([scale, scale, scale]) },
    }),
    component('AnimationMixerComponent', {
      actions: clip ? { [clip]: true } : {},
      startTimes: clip ? { [clip]: 0 } : {},
    }),
    { ExtensionFocusComponent: { extensionName: 'gltf-placer', mode: FOCUS_IN_EDIT } },
    tag('GLTFPlacer'),
  );
}

function text(content: string, baseColor: number, placement: Placement): SeedEntity {
  return entity(
    content,
    placed(placement),
    component('MaterialComponent', { type: 'PHYSICAL', baseColor }),
    component('TextGeometryComponent', { text: content, font: 'Helvetica', extrusionDepth: 1 }),
  );
}

/** The objects on the quay, all visible from the initial camera. */
export const QUAY_CONTENT = [
  text('Ahoy!', 0xff0033, { at: [-0.55, 2.95, -1], size: 0.75 }),
  model('Game', 'Chest', { at: [-1.05, 0, 0.1], yaw: 25 }),
  model('Lucky', 'Flamingo', { at: [-0.1, 0, -0.4], yaw: -30 }),
  model('VFX', 'Fireflies', { at: [-0.8, 0.2, -3.2], size: 0.8 }),
];

/** Objects for the courtyard's owner to move and delete. The floor in front of the fountain stays clear. */
export const COURTYARD_CONTENT = [
  model('VFX', 'Butterflies', { at: [-0.2, 1.1, -1.6], size: 0.5 }),
  model('Lucky', 'Lucky Cat', { at: [0.68, 0.52, 0.68], yaw: 5, size: 0.8 }),
  model('Wayfind', 'Arrow Wayfind', { at: [0.85, 0.1, -2.6], yaw: 5 }),
];
