import { type ReactNode, useContext } from 'react';
import { ARContext } from '#/app/contexts/ARContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { Analytics } from '#/core/types/Analytics';
import { SpaceCreateContainer } from '#/data/spaces/spaceChanges';
import { OxlView } from '#/platform/ar';
import { files } from '#/platform/files';
import { store } from '#/platform/store';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { sessionDataPaths } from './sessionDataPaths';
import { spaceInputOf } from './spaceInputOf';
import { UploadManagerContextContainer } from './UploadManagerContextContainer';

interface Props {
  useHDVideo: boolean;
  halcyraClient: HalcyraClient;
  analytics: Analytics;
  children?: ReactNode;
}

/** Binds the captures of this device to its camera, to what it keeps, and to the service that they go to. */
export function CaptureUploadContainer({ useHDVideo, halcyraClient, analytics, children }: Props) {
  const { beginVideoMapping, endVideoMapping, mappingState } = useContext(ARContext);
  const { id: userId } = useContext(LoggedInContext);
  const { enableSpaceCreateWithoutPOI } = useContext(FlagsContext).settings;
  return (
    <SpaceCreateContainer userId={userId}>
      {({ spaceCreate }) => (
        <UploadManagerContextContainer
          analytics={analytics}
          nativeEmitter={OxlView.getEmitter()}
          halcyraClient={halcyraClient}
          fileSystem={files}
          sessionDataDir={sessionDataPaths.sessionDataDir}
          storage={store}
          beginVideoMapping={(video, sensors) => beginVideoMapping(video, sensors, useHDVideo)}
          endVideoMapping={endVideoMapping}
          mappingState={mappingState}
          createSpace={async (capture) => {
            const input = spaceInputOf(capture, enableSpaceCreateWithoutPOI);
            if (Number.isNaN(input.latitude) || Number.isNaN(input.longitude)) {
              analytics.logEvent('space_created_without_coords', { id: input.id });
            }
            await spaceCreate({ input });
          }}
        >
          {children}
        </UploadManagerContextContainer>
      )}
    </SpaceCreateContainer>
  );
}
