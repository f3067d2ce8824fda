import { useContext, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { AuthUserContainer } from '#/accounts/session/AuthUserContainer';
import { DeeplinkContextContainer } from '#/app/links/DeeplinkContextContainer';
import type { NavigatorInstance } from '#/app/navigation/NavigatorBuilder';
import { ForceUpdateController } from '#/app/overlays/ForceUpdateController';
import { ForceUpdatePresentational } from '#/app/overlays/ForceUpdatePresentational';
import { OfflineStatusToast } from '#/app/overlays/OfflineStatusToast';
import { OnboardingModal } from '#/app/overlays/OnboardingModal';
import { type VeskContextPropType, withVeskContext } from '#/app/services/VeskContext';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnnouncementsContextContainer } from '#/feeds/prompts/AnnouncementsContext';
import { DebugConfigReceiver } from '#/host/harness/DebugConfigReceiver';
import { OxlView } from '#/platform/ar';
import { deepLinks } from '#/platform/deepLinks';
import { device } from '#/platform/device';
import { permissions } from '#/platform/permissions';
import { ChannelLogger } from '#/runtime/logging/log';
import { ARContextContainer } from '#/upload/ARContextContainer';
import { CaptureUploadContainer } from '#/upload/CaptureUploadContainer';
import { MainNavigator } from './mainNavigator';
import { mapLink } from './mapLink';
import { openScreen } from './openScreen';

const log = new ChannelLogger('App');

/** The signed-in app: the screens and their overlays. */
function MainStack({ analytics, halcyra }: VeskContextPropType) {
  const { settings } = useContext(FlagsContext);
  const deviceInfo = useContext(DeviceInfoContext);
  const navigator = useRef<NavigatorInstance>(null);

  useEffect(() => {
    if (device.os !== 'ios') return;
    permissions
      .request('notification')
      .catch((error) => log.warn('Failed to request the notification permission', error));
  }, []);

  return (
    <View style={styles.app}>
      <DebugConfigReceiver debug={settings.debug} />
      <ARContextContainer ar={OxlView}>
        <AuthUserContainer analytics={analytics}>
          <CaptureUploadContainer
            useHDVideo={settings.useHDVideo}
            halcyraClient={halcyra.client}
            analytics={analytics}
          >
            <DeeplinkContextContainer
              analytics={analytics}
              screenMapper={mapLink}
              navigateToScreen={(screen) => openScreen(navigator.current, screen)}
              branchLibrary={deepLinks}
            >
              <AnnouncementsContextContainer>
                <MainNavigator ref={navigator} />
              </AnnouncementsContextContainer>
            </DeeplinkContextContainer>
            <ForceUpdateController
              deviceInfo={deviceInfo}
              minAcceptableVersion={settings.minAcceptableVersion}
            >
              {({ isOpen, openAppStore }) =>
                isOpen === true && <ForceUpdatePresentational openAppStore={openAppStore} />
              }
            </ForceUpdateController>
          </CaptureUploadContainer>
          <OfflineStatusToast enableOfflineMode={settings.enableOfflineMode} />
        </AuthUserContainer>
        <OnboardingModal analytics={analytics} enableCarouselOboarding={settings.enableOboardingLocalFlag} />
      </ARContextContainer>
    </View>
  );
}

export const App = withVeskContext(MainStack);

const styles = StyleSheet.create({ app: { flex: 1 } });
