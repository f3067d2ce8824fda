import { useEffect } from 'react';
import { NETWORK_STATES, type NetworkState } from '#/core/constants/accountConstants';
import { GraphQLErrorKinds } from '#/core/constants/names';
import { useLatest } from '#/platform/hooks/useLatest';

/** While the app is offline, rejects every request immediately. */
export function NetworkStateController({ networkState }: { networkState: NetworkState }) {
  const latest = useLatest(networkState);
  useEffect(() => {
    const { fetch } = globalThis;
    const guarded: typeof fetch = (...request) =>
      latest.current === NETWORK_STATES.OFFLINE
        ? Promise.reject(new Error(GraphQLErrorKinds.OFFLINE_MODE))
        : fetch(...request);
    globalThis.fetch = guarded;
    return () => {
      if (globalThis.fetch === guarded) globalThis.fetch = fetch;
    };
  }, []);
  return null;
}
