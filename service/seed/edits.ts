import type { Store } from '../store/Store';
import { BALL_GAME_SCENE } from './ballGame';
import { BASKETBALL_SCENE } from './basketball';
import { idOf } from './ids';
import { COURTYARD_CONTENT, QUAY_CONTENT } from './placedContent';
import {
  component,
  entity,
  point,
  type SeedEntity,
  storeScene,
  type Triple,
  tag,
  transform,
} from './storedScene';

/** The editor adds geometry and materials to the sky and the ground when it opens the scene. */
const atmosphere = (key: string, groundHeight: number): SeedEntity[] => [
  entity('AtmosphericsSkybox', tag('AtmosphericsSkybox'), component('AtmosphericComponent', { key })),
  entity(
    'AtmosphericsGround',
    tag('AtmosphericsGround'),
    transform({ position: [0, groundHeight, 0], quaternion: [-Math.SQRT1_2, 0, 0, Math.SQRT1_2] }),
  ),
];

/** The stored scenes, by the key of their space. */
export const SCENES: Record<string, SeedEntity[]> = {
  'courtyard-morning': COURTYARD_CONTENT,
  'harbour-evening': QUAY_CONTENT,
  'ball-game': BALL_GAME_SCENE,
  basketball: BASKETBALL_SCENE,
  'fountain-remix': atmosphere('eventide', -0.05),
};

type Keyframe = [position: Triple, target: Triple];

const COURTYARD_TRAILER: Keyframe[][] = [
  [
    [
      [1.5, 1.75, 4.1],
      [-0.2, 1.3, -2],
    ],
    [
      [1.9, 1.45, 0.6],
      [-0.6, 1.4, -4],
    ],
    [
      [0.4, 1.6, -2.9],
      [0, 1.3, -7],
    ],
  ],
  [
    [
      [-2.5, 1.35, 2.5],
      [0.5, 1.15, -1.2],
    ],
    [
      [0, 1.45, 3.5],
      [0, 1.15, -0.8],
    ],
    [
      [2.5, 1.55, 2.5],
      [-0.5, 1.25, -1.2],
    ],
  ],
];

/** The editor records each target one metre ahead of the camera. */
function targetOf([[x, y, z], [tx, ty, tz]]: Keyframe) {
  const distance = Math.hypot(tx - x, ty - y, tz - z);
  return point([x + (tx - x) / distance, y + (ty - y) / distance, z + (tz - z) / distance]);
}

const trailerPath = (clips: Keyframe[][]): string =>
  JSON.stringify(
    clips.map((clip) => ({
      positions: clip.map(([position]) => point(position)),
      targets: clip.map(targetOf),
    })),
  );

/** Adds the editor data of the sample spaces: crops, a trailer path and stored scenes. */
export function addEdits(store: Store): void {
  const crop = (key: string, center: Triple, [x, y, z]: Triple): string => {
    const id = idOf('space', key);
    const matrix = [x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, ...center, 1];
    const json = JSON.stringify({ shape: 'BOX', mapid: id, time: store.now(), transform: matrix });
    store.update('spaces', id, { crop: json });
    return json;
  };
  crop('fountain-remix', [0, 0.9, 0], [4.6, 2.2, 4.6]);
  store.update('spaces', idOf('space', 'remix-to-edit'), {
    remixCrop: crop('harbour-houses', [-1.2, 3.2, 0.5], [7.6, 9, 11]),
  });
  store.update('spaces', idOf('space', 'courtyard-morning'), { trailerPath: trailerPath(COURTYARD_TRAILER) });
  for (const [key, entities] of Object.entries(SCENES)) storeScene(store, idOf('space', key), entities);
}
