import { Player } from './Player';
import type { Video } from './types';

export const video: Video = { Player };
