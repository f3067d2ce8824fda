import { Image } from 'react-native';
import { settings } from '#/core/config/settings';
import { video } from '#/platform/video';
import { WindowSize } from '../appKit/WindowSize';

export const getStreamUrl = (muxId: string) => `${settings.streamUrl}/${muxId}.m3u8`;

export const getPosterUrl = (muxId: string) =>
  `${settings.imageUrl}/${muxId}/thumbnail.png?time=0` +
  `&width=${Math.floor(WindowSize.window.width)}&height=${Math.floor(WindowSize.window.height)}`;

/** Starts loading the stream and the poster of a `Video` that is about to mount. */
export function preloadStream(muxId: string): void {
  video.preload?.(getStreamUrl(muxId));
  // The view asks again, and handles a failure.
  Image.prefetch(getPosterUrl(muxId)).catch(() => {});
}
