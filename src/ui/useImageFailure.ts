import { useEffect, useState } from 'react';
import { network } from '#/platform/network';

/** Tracks whether a remote image failed to load. The failure is cleared when the connection returns. */
export function useImageFailure() {
  const [failed, setFailed] = useState(false);
  useEffect(() => {
    if (failed) return network.onChange((connected) => connected && setFailed(false));
  }, [failed]);
  return { failed, onError: () => setFailed(true) };
}
