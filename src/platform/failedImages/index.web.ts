import ImageLoader from 'react-native-web/dist/modules/ImageLoader';
import { keepLoading } from '#/renderer/keepLoading';
import type { FailedImages } from './types';

/** The browser does not say why an image has failed. One that is missing for good is given up after some minutes. */
const MAX_ATTEMPTS = 12;

export const failedImages: FailedImages = {
  keepLoading() {
    const { load, abort } = ImageLoader;
    const cancelById = new Map<number, () => void>();

    ImageLoader.load = (uri, onLoad, onError) => {
      const id = load(uri, onLoad, (event) => {
        let attempts = 0;
        const attempt = () => new Promise<unknown>((resolve, reject) => load(uri, resolve, reject));
        const cancel = keepLoading(attempt, { onLoaded: onLoad, isFinal: () => ++attempts === MAX_ATTEMPTS });
        cancelById.set(id, cancel);
        onError(event);
      });
      return id;
    };
    ImageLoader.abort = (id) => {
      cancelById.get(id)?.();
      cancelById.delete(id);
      abort(id);
    };
  },
};
