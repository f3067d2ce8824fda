import { type ReactNode, useContext } from 'react';
import { sessionDataPaths } from '#/capture/sessionDataPaths';
import { files } from '#/platform/files';
import { store } from '#/platform/store';
import { ARContext } from './ARContext';
import { UploadManagerContextBase } from './UploadManagerContextBase';

interface Props {
  useHDVideo: boolean;
  children?: ReactNode;
}

/** Binds the captures of this device to its camera and to what it keeps. */
export function CaptureUploadContainer({ useHDVideo, children }: Props) {
  const { beginVideoMapping, endVideoMapping, mappingState } = useContext(ARContext);
  return (
    <UploadManagerContextBase
      fileSystem={files}
      sessionDataDir={sessionDataPaths.sessionDataDir}
      storage={store}
      beginVideoMapping={(video, sensors) => beginVideoMapping(video, sensors, useHDVideo)}
      endVideoMapping={endVideoMapping}
      mappingState={mappingState}
    >
      {children}
    </UploadManagerContextBase>
  );
}
