import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ARContext } from '#/app/contexts/ARContext';
import { type CameraModule, CaptureCamera } from './CaptureCamera';

interface Props {
  ar: CameraModule;
  children?: ReactNode;
}

/** Gives the AR camera to the screens of people who are signed in. */
export function ARContextContainer({ ar, children }: Props) {
  const [camera] = useState(() => new CaptureCamera(ar));
  useEffect(() => camera.listen(), [camera]);
  const value = useSyncExternalStore(camera.onChange, camera.getValue, camera.getValue);
  return <ARContext value={value}>{children}</ARContext>;
}
