import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { ARContext } from '#/app/contexts/ARContext';
import { type CameraModule, CaptureCamera } from './CaptureCamera';

interface Props {
  ar: CameraModule;
  children?: ReactNode;
}

/** Provides the AR camera to the signed-in screens. */
export function ARContextContainer({ ar, children }: Props) {
  const [camera] = useState(() => new CaptureCamera(ar));
  useEffect(() => camera.connect(), [camera]);
  const value = useSyncExternalStore(camera.subscribe, camera.getValue, camera.getValue);
  return <ARContext value={value}>{children}</ARContext>;
}
