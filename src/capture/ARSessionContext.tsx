import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { VeskContext } from '#/app/services/VeskContext';
import { store } from '#/app/store/store';
import type { DeviceInfo } from '#/core/types/DeviceInfo';
import { ARSession, type TrackingModule } from './ARSession';
import { type SessionFolders, type StateModule, syncARState } from './syncARState';

const Session = createContext<ARSession | null>(null);

interface Props {
  /** The AR module. */
  view: TrackingModule & StateModule;
  fileSystem: SessionFolders;
  deviceInfo: Pick<DeviceInfo, 'initialized'>;
  children?: ReactNode;
}

/** Provides the app's AR session, which is created once the device info has loaded. */
export function ARSessionContext({ view, fileSystem, deviceInfo, children }: Props) {
  const { client } = useContext(VeskContext).halcyra;
  const [session, setSession] = useState<ARSession | null>(null);
  if (deviceInfo.initialized && !session) setSession(new ARSession(view, client));
  useEffect(() => syncARState(store, view, fileSystem), [view, fileSystem]);
  return <Session value={session}>{children}</Session>;
}

/** Returns the app's AR session, or null before it exists. */
export const useARSession = (): ARSession | null => useContext(Session);
