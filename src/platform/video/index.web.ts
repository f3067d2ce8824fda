import { Player } from './Player.web';
import { StreamElement } from './StreamElement';
import type { Video } from './types';

export const video: Video = { Player, preload: StreamElement.preload };
