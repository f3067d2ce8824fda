import { useEffect, useRef, useState } from 'react';
import { Image } from 'react-native';
import { keepLoading } from '#/renderer/keepLoading';

/** Tracks whether a remote image has failed. It is requested again until it has loaded. */
export function useImageFailure(uri: string | null | undefined) {
  const [failedUri, setFailedUri] = useState<string>();
  /** An image that was downloaded but cannot be shown is not requested again. */
  const downloadedUri = useRef<string>(undefined);
  const failed = !!uri && failedUri === uri;
  useEffect(() => {
    if (!failed || downloadedUri.current === uri) return;
    return keepLoading(() => Image.prefetch(uri), {
      onLoaded() {
        downloadedUri.current = uri;
        setFailedUri(undefined);
      },
    });
  }, [failed, uri]);
  return { failed, onError: () => setFailedUri(uri ?? undefined) };
}
