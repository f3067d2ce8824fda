import { type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { NETWORK_STATES, type NetworkState } from '#/core/constants/accountConstants';
import { network } from '#/platform/network';
import { NetworkStateController } from './NetworkStateController';

const RECHECK_MS = 5000;
const { ONLINE, OFFLINE, UNSTABLE, FAILED } = NETWORK_STATES;

interface Props {
  enableOfflineMode: boolean;
  children?: ReactNode;
}

/** Tracks connectivity while offline mode is enabled. Otherwise every request is attempted. */
export function NetworkStateContextContainer({ enableOfflineMode, children }: Props) {
  const [watchedState, setNetworkState] = useState<NetworkState>(UNSTABLE);
  const networkState = enableOfflineMode ? watchedState : UNSTABLE;
  const [isWatching, setWatching] = useState(true);
  const [pendingRetry, setPendingRetry] = useState<{ callback?: () => void }>({});

  const check = useCallback(async () => {
    const state = await network.isConnected().then(
      (connected) => (connected ? ONLINE : OFFLINE),
      () => FAILED,
    );
    setNetworkState(state);
  }, []);

  const shouldWatch = enableOfflineMode && isWatching;
  useEffect(() => {
    if (!shouldWatch) return;
    check();
    return network.onChange((connected) => setNetworkState(connected ? ONLINE : OFFLINE));
  }, [shouldWatch, check]);

  // Devices do not always report that the connection is back.
  const isDisconnected = shouldWatch && networkState !== ONLINE;
  useEffect(() => {
    if (!isDisconnected) return;
    const timer = setInterval(check, RECHECK_MS);
    return () => clearInterval(timer);
  }, [isDisconnected, check]);

  // Runs once requests are allowed again.
  useEffect(() => {
    pendingRetry.callback?.();
  }, [pendingRetry]);

  const value = useMemo(
    () => ({
      networkState,
      goOnline(callback?: () => void) {
        if (!enableOfflineMode) return;
        setNetworkState(UNSTABLE);
        setPendingRetry({ callback });
        setWatching(true);
      },
      goOffline() {
        if (!enableOfflineMode) return;
        setWatching(false);
        setNetworkState(OFFLINE);
      },
      retry() {
        if (shouldWatch) check();
      },
    }),
    [networkState, enableOfflineMode, shouldWatch, check],
  );
  return (
    <NetworkStateContext value={value}>
      <NetworkStateController networkState={networkState} />
      {children}
    </NetworkStateContext>
  );
}
