import { useContext, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { logEventSafely } from '#/core/telemetry/logEventSafely';
import type { PropsOfScreen } from '#/core/types/Navigator';
import type { UploadSessionState } from '#/core/types/UploadSessionStates';
import { files } from '#/platform/files';
import { GlobalLogger } from '#/runtime/logging/GlobalLogger';
import { ChannelLogger } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { ModalController } from '#/ui/appKit/ModalController';
import { UnavailableScreen } from '../UnavailableScreen';
import { useIsActiveScreen } from '../useIsActiveScreen';
import { useTransitions } from '../useTransitions';
import { NO_SESSION, useUploadSession } from '../useUploadSession';
import { estimateUploadSize } from './estimateUploadSize';
import { SpaceDetailsPresentational, SpaceExtendPresentational } from './panels';
import { SpaceAssign } from './SpaceAssign';
import { SpaceUploadModeController } from './SpaceUploadModeController';
import { UploadButtonsPresentational } from './UploadButtonsPresentational';
import { UploadModePresentational } from './UploadModePresentational';

const log = new ChannelLogger('Upload');

/** Sessions in these states stay listed, but their files are gone. */
const STATES_WITHOUT_FILES: readonly UploadSessionState[] = [
  'FINISHED',
  'DELETING',
  'DELETED',
  'DELETION_FAILED',
];

function SpaceUploadScreen({ sessionIdentifier: identifier, navigator }: PropsOfScreen<'SPACE_UPLOAD'>) {
  const { sessions, resetSession, initiateUpload } = useContext(UploadManagerContext);
  const { goToProfile, goToSelectPOI, goToUploadProgress } = useContext(PlenoroNavigatorContext);
  const { enableSpaceExtensions } = useContext(FlagsContext).settings;
  const analytics = useContext(AnalyticsContext);
  const { toProgress, backward, backToProfile } = useTransitions();
  const isActive = useIsActiveScreen(navigator, 'SPACE_UPLOAD');
  const hasStarted = useRef(false);
  const found = useUploadSession(identifier);
  if ('problem' in found) return <UnavailableScreen message={found.problem} navigator={navigator} />;
  const { state, spaceCreationState: capture } = found.session;
  if (STATES_WITHOUT_FILES.includes(state) && !hasStarted.current) {
    return <UnavailableScreen message={NO_SESSION} navigator={navigator} />;
  }

  const upload = (targetAnchor?: string) => {
    if (hasStarted.current || !isActive()) return;
    hasStarted.current = true;
    GlobalLogger.addLog([`initiateUpload with ${identifier}`]);
    logEventSafely(analytics, ANALYTICS_EVENTS.UPLOAD_PRESSED);
    // The store applies the reset synchronously.
    resetSession(identifier);
    initiateUpload(identifier, targetAnchor).catch((error) => log.error('Failed to start an upload', error));
    goToUploadProgress(identifier, true, toProgress);
  };
  const leave = () => {
    files.persist().catch((error) => log.warn('Failed to make the storage persistent', error));
    goToProfile(true, backToProfile);
  };
  const isAnotherUploading = sessions.some(
    (other) => other.identifier !== identifier && other.state === 'UPLOADING',
  );

  return (
    <SpaceUploadModeController enableSpaceExtensions={enableSpaceExtensions} upload={upload}>
      {(mode) => (
        <ModalController modalName="select_space" analytics={analytics}>
          {({ isOpen, toggleIsOpen }) => (
            <View style={styles.screen}>
              <StatusBarStyler statusBarStyle="dark-content" />
              <AnalyticsHelper analytics={analytics} screenName="space_upload_screen" />
              <HeaderBar
                title={mode.uploadAsExtension ? 'Extend Space' : 'Create'}
                showProgress
                percentFilled={1}
                backCallback={() => goToSelectPOI(identifier, undefined, true, backward)}
                closeCallback={leave}
              />
              {enableSpaceExtensions && <UploadModePresentational {...mode} />}
              <ScrollView bounces={false} contentContainerStyle={styles.content}>
                {mode.uploadAsExtension ? (
                  <SpaceExtendPresentational space={mode.existingSpace} onPress={toggleIsOpen} />
                ) : (
                  <SpaceDetailsPresentational capture={capture} />
                )}
                <UploadButtonsPresentational
                  uploadSize={estimateUploadSize(capture)}
                  isAnotherUploading={isAnotherUploading}
                  disabled={mode.uploadAsExtension && !mode.existingSpace}
                  upload={mode.upload}
                  uploadLater={leave}
                />
              </ScrollView>
              <SpaceAssign
                isOpen={isOpen}
                close={() => isOpen && toggleIsOpen()}
                onPick={(space) => {
                  mode.setExistingSpace(space);
                  if (isOpen) toggleIsOpen();
                }}
              />
            </View>
          )}
        </ModalController>
      )}
    </SpaceUploadModeController>
  );
}

/** Shows what a capture will become, and starts its upload. */
export const SpaceUploadScreenComponent = withNavigationActions(SpaceUploadScreen);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.White },
  content: { flexGrow: 1 },
});
