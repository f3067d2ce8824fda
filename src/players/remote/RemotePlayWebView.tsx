import { useContext } from 'react';
import { AuthTokenContainer } from '#/accounts/session/AuthTokenContainer';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { DeeplinkContext } from '#/app/links/DeeplinkContext';
import { ConfigContext } from '#/core/config/ConfigContext';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { LoadError, WebSpaceView, type WebSpaceViewProps } from '../bridge/WebSpaceView';

/** The page cannot renew a token. After a sleep past its end, the page can neither save nor return to its room. */
const TOKEN_REFRESH_MS = 5000;

type Props = Pick<
  WebSpaceViewProps,
  | 'space'
  | 'emitter'
  | 'layerName'
  | 'editMode'
  | 'externalUrlVisited'
  | 'makeRepublishableCb'
  | 'checkpointSavedCb'
  | 'pageLoadedCb'
>;

/** The viewer page with the app's configuration and the user's current token. */
export function RemotePlayWebView(props: Props) {
  const fromContexts = {
    analytics: useContext(AnalyticsContext),
    config: useContext(ConfigContext),
    flags: useContext(FlagsContext).settings,
    baseUrl: useContext(DeeplinkContext).webViewUrl,
    deviceInfo: useContext(DeviceInfoContext),
    userID: useContext(LoggedInContext).id,
  };
  return (
    <AuthTokenContainer
      refreshInterval={TOKEN_REFRESH_MS}
      renderFailure={(retry) => <LoadError retry={retry} />}
    >
      {(authToken) => (
        <WebSpaceView
          {...props}
          {...fromContexts}
          authToken={authToken}
          spaceCreatorId={props.space.creator?.id}
        />
      )}
    </AuthTokenContainer>
  );
}
