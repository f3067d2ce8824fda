import { settings } from '#/core/config/settings';
import { WindowSize } from '../appKit/WindowSize';

export const getStreamUrl = (muxId: string) => `${settings.streamUrl}/${muxId}.m3u8`;

export const getPosterUrl = (muxId: string) =>
  `${settings.imageUrl}/${muxId}/thumbnail.png?time=0` +
  `&width=${Math.floor(WindowSize.window.width)}&height=${Math.floor(WindowSize.window.height)}`;
