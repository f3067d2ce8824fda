import { getOrCreateTagComponentClass } from '#/runtime';

/** Marks a placed catalog model. Only these count toward the footprint. */
export const GLTFPlacerComponent = getOrCreateTagComponentClass('GLTFPlacer');
