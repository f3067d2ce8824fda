/*
 * Exports an empty list, so looping over it yields no place.
 */
import type { SamplePlace } from '../SamplePlace';

export const samplePlaces: SamplePlace[] = [];
