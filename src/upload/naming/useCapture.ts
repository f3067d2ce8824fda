import { useContext } from 'react';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import { NETWORK_STATES } from '#/core/constants/accountConstants';

/** Returns the record of a local capture, if there is one, and whether the device is offline. */
export function useCapture(identifier: string) {
  const { sessions } = useContext(UploadManagerContext);
  const { networkState } = useContext(NetworkStateContext);
  return {
    capture: sessions.find((session) => session.identifier === identifier)?.spaceCreationState,
    isOffline: networkState === NETWORK_STATES.OFFLINE,
  };
}
