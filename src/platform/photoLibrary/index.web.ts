import { files } from '../files';
import type { PhotoLibrary } from './types';

export const photoLibrary: PhotoLibrary = {
  async saveVideo(path) {
    const download = path.slice(path.lastIndexOf('/') + 1);
    Object.assign(document.createElement('a'), { href: await files.url(path), download }).click();
  },
  newestItemUri: () => Promise.reject(new Error('A browser cannot read the photo library')),
};
