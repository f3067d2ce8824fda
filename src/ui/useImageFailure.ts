import { useEffect, useRef, useState } from 'react';
import { Image } from 'react-native';
import { fetchFile } from '#/loading/fetchFile';
import { keepLoading, parsing } from '#/loading/keepLoading';

async function download(uri: string): Promise<void> {
  try {
    await Image.prefetch(uri);
  } catch {
    // Only this distinguishes a missing or unreadable image from a failed request.
    await fetchFile(uri);
    await parsing(uri, () => Image.prefetch(uri));
  }
}

/** Tracks whether a remote image has failed. It is requested again until it has loaded, unless it is missing. */
export function useImageFailure(uri: string | null | undefined) {
  const [failedUri, setFailedUri] = useState<string>();
  /** An image that was downloaded but cannot be shown is not requested again. */
  const downloadedUri = useRef<string>(undefined);
  const failed = !!uri && failedUri === uri;
  useEffect(() => {
    if (!failed || downloadedUri.current === uri) return;
    return keepLoading(() => download(uri), {
      onLoaded() {
        downloadedUri.current = uri;
        setFailedUri(undefined);
      },
    });
  }, [failed, uri]);
  return { failed, onError: () => setFailedUri(uri ?? undefined) };
}
