import {
  BasketballAssets,
  HOOP_ANIMATION,
  HOOP_ENTITY_NAME,
  HOOP_SCALE,
  TagNames,
} from '../../src/extensions/content/basketball/constants';
import {
  type ColliderShape,
  type HoopPose,
  hoopColliders,
} from '../../src/extensions/content/basketball/hoopColliders';
import type { SampleSpace } from './spaces';
import { component, entity, point, type SeedEntity, staticUrl, tag, transform } from './storedScene';

export const basketballSpace: SampleSpace = {
  trailer: 'courtyard-arches',
  creator: 'courtyard_notes',
  name: 'Hoops before lunch',
  caption: 'We hung a hoop by the fountain. First to five picks the lemons. #game #courtyard',
};

const KINEMATIC = 4;
const AT_REST = { vx: 0, vy: 0, vz: 0, avx: 0, avy: 0, avz: 0 };

/**
 * 1.5 m in front of where a user enters the courtyard, and facing them. From there a nearly level shot scores, with the
 * rim still above the ball button.
 */
const YAW = (12 * Math.PI) / 180;
const [x, z] = [0.588, 2.233];
const HOOP: HoopPose = {
  position: [x, 1.2, z],
  quaternion: [0, Math.sin(YAW / 2), 0, Math.cos(YAW / 2)],
  right: [Math.cos(YAW), 0, -Math.sin(YAW)],
  forward: [-Math.sin(YAW), 0, -Math.cos(YAW)],
};

function storedShape(shape: ColliderShape): object {
  if (shape.kind === 'box') return { $: 'CannonBox', v: point(shape.halfExtents) };
  return shape.kind === 'sphere'
    ? { $: 'CannonSphere', v: { r: shape.radius } }
    : { $: 'CannonPlane', v: {} };
}

/** A hoop with its colliders, as the "Basketball" extension places it. */
export const BASKETBALL_SCENE: SeedEntity[] = [
  entity(
    HOOP_ENTITY_NAME,
    transform({ ...HOOP, scale: [HOOP_SCALE, HOOP_SCALE, HOOP_SCALE] }),
    component('AnimationMixerComponent', {
      actions: { [HOOP_ANIMATION]: true },
      startTimes: { [HOOP_ANIMATION]: 0 },
    }),
    component('GLTFModelComponent', { uri: staticUrl(BasketballAssets.hoopModel) }),
    tag(TagNames.hoop),
    tag(TagNames.hoopCollision),
    { ManipulationExcluderComponent: {} },
  ),
  ...hoopColliders(HOOP, [x, 0, z]).map(({ name, tags, shape, settings, ...pose }) =>
    entity(
      name,
      transform(pose),
      {
        KineticComponent: AT_REST,
        CannonComponent: { ...settings, type: KINEMATIC, shape: storedShape(shape) },
      },
      ...tags.map(tag),
    ),
  ),
];
