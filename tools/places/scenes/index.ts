/*
 * Gathers the six scene definitions from their own modules into one typed array, in a fixed order.
 */
import type { Scene } from '../build/Scene';
import { courtyard } from './courtyard';
import { gallery } from './gallery';
import { garden } from './garden';
import { harbour } from './harbour';
import { readingRoom } from './readingRoom';
import { workshop } from './workshop';

export const scenes: Scene[] = [courtyard, gallery, workshop, garden, readingRoom, harbour];
