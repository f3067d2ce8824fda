import {
  type ReactNode,
  startTransition,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import { NetworkStateContextContainer } from '#/accounts/network/NetworkStateContextContainer';
import { AuthContextContainer } from '#/accounts/session/AuthContextContainer';
import { AuthWorkflowController } from '#/accounts/session/AuthWorkflowController';
import { ConfigureTokenAuth } from '#/accounts/session/ConfigureTokenAuth';
import type { OnAuthUpdate } from '#/accounts/session/SessionManager';
import { InAppBugReportContextContainer } from '#/app/bugReports/InAppBugReportContext';
import { TokenManager } from '#/app/contexts/TokenManager';
import { VeskContextProvider } from '#/app/services/VeskContextProvider';
import { CodePushContext } from '#/app/updates/CodePushContext';
import { CodePushContextContainer } from '#/app/updates/CodePushContextContainer';
import { getDeploymentKey } from '#/app/updates/deploymentKeys';
import { ARSessionContext } from '#/capture/ARSessionContext';
import { ConfigContext, ConfigContextContainer } from '#/core/config/ConfigContext';
import { AppConfig } from '#/core/config/stackenv';
import { FlagsContext, FlagsContextContainer } from '#/core/flags/FlagsContext';
import { LaunchDarklyRemoteFlags } from '#/core/flags/LaunchDarklyRemoteFlags';
import { PersistentFlagOverrides } from '#/core/flags/PersistentFlagOverrides';
import { RemoteConfigUtil } from '#/core/flags/RemoteConfigUtil';
import { AnalyticsContextContainer } from '#/core/telemetry/AnalyticsContext';
import { SegmentAnalyticsContextContainer } from '#/core/telemetry/SegmentAnalyticsContext';
import { VeskAnalytics } from '#/core/telemetry/VeskAnalytics';
import type { DeviceInfo } from '#/core/types/DeviceInfo';
import type { GraphQLClient } from '#/data/client/createGraphQLClient';
import { preloadFeed } from '#/feeds/screens/preloadFeed';
import { OxlView } from '#/platform/ar';
import { deepLinks } from '#/platform/deepLinks';
import { device } from '#/platform/device';
import { files } from '#/platform/files';
import { analytics as firebase } from '#/platform/vendors/analytics';
import { pinpoint } from '#/platform/vendors/pinpoint';
import { getKzLogger } from '#/runtime/logging/currentLogger';
import { getLogger } from '#/runtime/logging/getLogger';
import { AppMainView } from './AppMainView';
import { maskSecrets } from './maskSecrets';
import { App } from './RootNavigator';
import { reportUser } from './reportUser';

const logger = getLogger();

/** The requests go out first, so that the main chunk is evaluated while they are in flight. */
function preloadFirstScreen(client: GraphQLClient): void {
  preloadFeed(client);
  App.preload();
}

interface Props {
  deviceInfo: DeviceInfo;
}

/** The app-wide providers, and the start-up work before the first screen. */
export function AppContainerBase({ deviceInfo }: Props) {
  const [services] = useState(() => ({
    remoteConfigUtil: new RemoteConfigUtil(),
    remoteFlags: new LaunchDarklyRemoteFlags(),
    persistentFlags: new PersistentFlagOverrides('flags'),
    analytics: new VeskAnalytics(pinpoint, firebase, deviceInfo),
  }));
  const { analytics } = services;
  const [initialized, setInitialized] = useState({ auth: false, deviceInfo: false });

  useEffect(() => {
    const config = maskSecrets(AppConfig);
    logger.info(`Initializing App with Config: ${JSON.stringify(config, null, 2)}`);
    getKzLogger().info('Initializing Config', config);
  }, []);

  useEffect(() => {
    if (!deviceInfo.initialized) return;
    analytics.setDeviceInfo(deviceInfo);
    getKzLogger().info('[Auth] _setDeviceInfo', deviceInfo);
    setInitialized((previous) => ({ ...previous, deviceInfo: true }));
  }, [analytics, deviceInfo]);

  const onAuthUpdate = useCallback<OnAuthUpdate>(
    (user, groups, identityUser) => {
      try {
        if (user) reportUser(analytics, user, groups, identityUser);
      } catch (error) {
        // The app must still become ready.
        getKzLogger().error('[Auth]', 'Failed to report the signed-in user', error);
      }
      // The first screen renders in slices, because the browser needs this thread to load the first trailer.
      startTransition(() =>
        setInitialized((previous) => (previous.auth ? previous : { ...previous, auth: true })),
      );
    },
    [analytics],
  );

  return (
    <ConfigContextContainer config={AppConfig}>
      <ConfigureTokenAuth>
        <VeskContextProvider
          remoteConfigUtil={services.remoteConfigUtil}
          analytics={analytics}
          halcyraURL={AppConfig.HALCYRA_API_URL}
        >
          <ARSessionContext view={OxlView} fileSystem={files} deviceInfo={deviceInfo}>
            <FlagsContextContainer
              remoteFlags={services.remoteFlags}
              persistentFlags={services.persistentFlags}
            >
              <NetworkState>
                <SegmentAnalyticsContextContainer>
                  <Updates>
                    <RootAuthContainer
                      analytics={analytics}
                      deviceInfo={deviceInfo}
                      onAuthUpdate={onAuthUpdate}
                    >
                      <BugReports deviceInfo={deviceInfo}>
                        <AnalyticsContextContainer>
                          <AppMainView
                            debug={AppConfig.VESK_DEBUG}
                            isReady={initialized.auth && initialized.deviceInfo}
                          />
                        </AnalyticsContextContainer>
                      </BugReports>
                    </RootAuthContainer>
                  </Updates>
                </SegmentAnalyticsContextContainer>
              </NetworkState>
            </FlagsContextContainer>
          </ARSessionContext>
        </VeskContextProvider>
      </ConfigureTokenAuth>
    </ConfigContextContainer>
  );
}

interface WrapperProps {
  children: ReactNode;
}

function NetworkState({ children }: WrapperProps) {
  const { enableOfflineMode } = useContext(FlagsContext).settings;
  return (
    <NetworkStateContextContainer enableOfflineMode={enableOfflineMode}>
      {children}
    </NetworkStateContextContainer>
  );
}

function Updates({ children }: WrapperProps) {
  const { useCodePushStaging } = useContext(FlagsContext).settings;
  const debug = Boolean(useContext(ConfigContext).debug);
  const deploymentKey = getDeploymentKey({ os: device.os, debug, useCodePushStaging });
  return <CodePushContextContainer deploymentKey={deploymentKey}>{children}</CodePushContextContainer>;
}

interface RootAuthProps extends Props, WrapperProps {
  analytics: VeskAnalytics;
  onAuthUpdate: OnAuthUpdate;
}

function RootAuthContainer({ analytics, deviceInfo, onAuthUpdate, children }: RootAuthProps) {
  const { settings, manager } = useContext(FlagsContext);
  const { otaInfo } = useContext(CodePushContext);
  return (
    <AuthWorkflowController
      config={useContext(ConfigContext)}
      settings={settings}
      manager={manager}
      debug={AppConfig.VESK_DEBUG}
      deviceInfo={deviceInfo}
      otaInfo={otaInfo}
      onAuthUpdate={onAuthUpdate}
    >
      {({ config, authUpdateHandler }) => (
        <AuthContextContainer
          logEvent={(name, parameters) => analytics.logEvent(name, parameters)}
          config={config}
          onAuthUpdate={authUpdateHandler}
          branchLib={deepLinks}
          tokenManager={TokenManager}
          preload={preloadFirstScreen}
        >
          {children}
        </AuthContextContainer>
      )}
    </AuthWorkflowController>
  );
}

function BugReports({ deviceInfo, children }: Props & WrapperProps) {
  const { settings } = useContext(FlagsContext);
  const { otaVersion } = useContext(CodePushContext).otaInfo;
  // Long JSON strings of objects that rarely change.
  const deviceInfoStr = useMemo(() => JSON.stringify(deviceInfo), [deviceInfo]);
  const settingsStr = useMemo(() => JSON.stringify(settings), [settings]);
  return (
    <InAppBugReportContextContainer
      deviceInfoStr={deviceInfoStr}
      settingsStr={settingsStr}
      instaBugKey={AppConfig.INSTABUG_KEY ?? ''}
      shakingThresholdAndroid={1000}
      otaVersion={otaVersion ? JSON.stringify(otaVersion) : ''}
    >
      {children}
    </InAppBugReportContextContainer>
  );
}
