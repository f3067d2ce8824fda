/*
 * Gathers the three scenes into one list, in this order.
 */
import type { Scene } from '../build/Scene';
import { courtyard } from './courtyard';
import { gallery } from './gallery';
import { workshop } from './workshop';

export const scenes: Scene[] = [courtyard, gallery, workshop];
