import { Player } from './Player.web';
import type { Video } from './types';

export const video: Video = { Player };
