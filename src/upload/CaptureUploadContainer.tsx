import { type ReactNode, useContext } from 'react';
import { ARContext } from '#/app/contexts/ARContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { TokenManager } from '#/app/contexts/TokenManager';
import { OFFLINE_USER_ID } from '#/core/constants/accountConstants';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { logEventSafely } from '#/core/telemetry/logEventSafely';
import type { Analytics } from '#/core/types/Analytics';
import { SpaceCreateContainer } from '#/data/spaces/spaceMutations';
import { OxlView } from '#/platform/ar';
import { files } from '#/platform/files';
import { identity } from '#/platform/identity';
import { store } from '#/platform/store';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { requireSpace } from './requireSpace';
import { sessionDataPaths } from './sessionDataPaths';
import { spaceInputOf } from './spaceInputOf';
import { UploadManagerContextContainer } from './UploadManagerContextContainer';

interface Props {
  useHDVideo: boolean;
  halcyraClient: HalcyraClient;
  analytics: Analytics;
  children?: ReactNode;
}

/** Connects the capture store to the camera, the device storage and the backend. */
export function CaptureUploadContainer({ useHDVideo, halcyraClient, analytics, children }: Props) {
  const { beginVideoMapping, endVideoMapping, mappingState } = useContext(ARContext);
  const { id: userId } = useContext(LoggedInContext);
  const { enableSpaceCreateWithoutPOI } = useContext(FlagsContext).settings;
  return (
    <SpaceCreateContainer userId={userId}>
      {({ spaceCreate }) => (
        <UploadManagerContextContainer
          key={userId}
          analytics={analytics}
          nativeEmitter={OxlView.getEmitter()}
          halcyraClient={halcyraClient}
          fileSystem={files}
          sessionDataDir={sessionDataPaths.sessionDataDir}
          storage={store}
          getUserIDs={async () => {
            const id = userId === OFFLINE_USER_ID ? await TokenManager.userID() : String(userId);
            // Known even if the connection was lost before the service named the user.
            const accountID = (await identity.current())?.attributes.sub;
            return [id, accountID].filter((known) => known !== undefined);
          }}
          beginVideoMapping={(video, sensors) => beginVideoMapping(video, sensors, useHDVideo)}
          endVideoMapping={endVideoMapping}
          mappingState={mappingState}
          createSpace={async (capture) => {
            const input = spaceInputOf(capture, enableSpaceCreateWithoutPOI);
            if (Number.isNaN(input.latitude) || Number.isNaN(input.longitude)) {
              logEventSafely(analytics, 'space_created_without_coords', { id: input.id });
            }
            requireSpace((await spaceCreate({ input })).data?.spaceCreate);
          }}
        >
          {children}
        </UploadManagerContextContainer>
      )}
    </SpaceCreateContainer>
  );
}
