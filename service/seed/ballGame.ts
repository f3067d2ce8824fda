import type { SampleSpace } from './spaces';
import { entity, type SeedEntity, tag, transform } from './storedScene';

export const ballGameSpace: SampleSpace = {
  trailer: 'gallery-colours',
  creator: 'plenoro',
  name: 'Climb the tower',
  caption: 'Explore this one and press Play. Pull down to launch the ball, tap to stick. #game #gallery',
};

/**
 * A published ball game, placed where its camera has room to orbit. On load, the game completes the proxies and adds
 * the outer one.
 */
export const BALL_GAME_SCENE: SeedEntity[] = [
  entity('Brisko Inner Surface Proxy', tag('BriskoInnerSurface'), transform({ position: [0, 0.3, -3.3] })),
  entity(
    'Brisko Ball Location',
    tag('BriskoBallLocation'),
    transform({ position: [0, 0.3, -1.8], scale: [0.1, 0.1, 0.1] }),
  ),
  entity('Brisko Game Published', tag('BrsikoPublishedGame')),
];
