import { getAssetsAsync, saveToLibraryAsync } from 'expo-media-library/legacy';
import type { PhotoLibrary } from './types';

export const photoLibrary: PhotoLibrary = {
  saveVideo: (path) => saveToLibraryAsync(path.startsWith('file://') ? path : `file://${path}`),
  async newestItemUri() {
    const { assets } = await getAssetsAsync({ first: 1, mediaType: ['photo', 'video'] });
    if (!assets[0]) throw new Error('The photo library is empty');
    return assets[0].uri;
  },
};
