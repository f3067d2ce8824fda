import { useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { DisableSleep } from '#/core/device/DisableSleep';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { AnalyticsHelper } from '#/core/telemetry/AnalyticsHelper';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { useAnnouncement } from '#/ui/useAnnouncement';
import { FTUENotificationModal } from '../prompts/FTUENotificationModal';
import { TarsenAnalyticsHelper } from '../TarsenAnalyticsHelper';
import type { NotificationPrompt } from './NotificationPromptController';
import { type Coordinates, ProgressBackdrop } from './ProgressBackdrop';
import { ProgressStep } from './ProgressStep';
import type { UploadProgress } from './SpaceUploadController';
import { UploadDisplayStates, uploadStepProgress } from './uploadStages';
import { useTimeout } from './useTimeout';

const { PREPARING, UPLOADING, PROCESSING } = UploadDisplayStates;

const CLOSE_AFTER_PROMPT_MS = 1000;

interface Props extends UploadProgress, NotificationPrompt {
  coordinates?: Coordinates;
  close(): void;
  /** Offered after an error. */
  goToSpaceUpload?: () => void;
  /** Offered instead if the name or the place was refused. */
  editDetails?: () => void;
  setIsOkToClose?: (isOk: boolean) => void;
  /** Whether hiding the prompt closes the screen once the upload is over. */
  closeOnHide?: boolean;
}

const NOTE = { size: 14, lineHeight: 22, color: Colors.GreyDark, textAlign: 'center' } as const;

export function SpaceUploadProgressPresentational(props: Props) {
  const { state, completedStates, error, close, setIsOkToClose, toggleIsOpen } = props;
  const { goToSpaceUpload, editDetails } = props;
  const analytics = useContext(AnalyticsContext);
  const { useAppWhileUploading } = useContext(FlagsContext).settings;
  const { safeAreaTopInset } = useContext(DimensionsContext);
  const closeAfter = useTimeout(close);
  const canClose = completedStates.includes(error || useAppWhileUploading ? PREPARING : UPLOADING);
  const isProcessing = state === PROCESSING;
  useAnnouncement(error);

  const openPrompt = () => {
    setIsOkToClose?.(false);
    toggleIsOpen();
  };
  const hidePrompt = () => {
    toggleIsOpen();
    setIsOkToClose?.(true);
    if (isProcessing && !error && props.closeOnHide) closeAfter(CLOSE_AFTER_PROMPT_MS);
  };
  const enableNotifications = () => {
    setIsOkToClose?.(true);
    if (!error) close();
    props.callPermissionedMethod();
  };

  const failure = (
    <View role="alert" style={styles.failure}>
      <Text testID="upload_error" size={18} lineHeight={26} color={Colors.Black} textAlign="center">
        {error}
      </Text>
      {editDetails && (
        <PrimaryButton testID="edit_details_button" largeText text="EDIT DETAILS" onPress={editDetails} />
      )}
      {goToSpaceUpload && !editDetails && (
        <PrimaryButton testID="retry_button" largeText text="RETRY" onPress={() => goToSpaceUpload()} />
      )}
    </View>
  );
  const steps = (
    <>
      <View style={styles.steps}>
        <ProgressStep
          name={isProcessing ? 'Uploaded' : 'Upload'}
          progress={uploadStepProgress(state, props.progress)}
          active={!isProcessing}
          subName="Zipping..."
          showSubName={state === PREPARING}
        />
        <ProgressStep
          name={isProcessing ? 'Processing' : 'Process'}
          active={isProcessing}
          useSpinner
          icon="hourglass"
        />
        <ProgressStep name="Preview" />
      </View>
      {state === PREPARING && (
        <View style={styles.warning}>
          <Text bold uppercase letterSpacing={2} color={Colors.Pink}>
            important
          </Text>
          <Text bold size={24} lineHeight={30} color={Colors.Black}>
            Do Not Close App
          </Text>
          <Text {...NOTE}>We need the app open while we prepare your files for upload.</Text>
        </View>
      )}
      {state === UPLOADING && !useAppWhileUploading && (
        <Text {...NOTE}>Please keep the app running. It's okay to background the app.</Text>
      )}
      {isProcessing && (
        <View>
          <Text {...NOTE}>Small captures take minutes;</Text>
          <Text {...NOTE}>Large captures take up to a few hours.</Text>
        </View>
      )}
      {state !== PREPARING && props.showNotifLink && (
        <Touchable testID="notification_link" onPress={openPrompt}>
          <Text {...NOTE}>
            <Text bold size={14} lineHeight={22} color={Colors.Purple}>
              Turn on Notifications
            </Text>
            {'\u00a0to get notified'}
          </Text>
          <Text {...NOTE}>when this capture is ready for preview.</Text>
        </Touchable>
      )}
    </>
  );

  return (
    <View style={styles.screen}>
      <StatusBarStyler statusBarStyle="light-content" />
      <DisableSleep />
      <TarsenAnalyticsHelper />
      <AnalyticsHelper analytics={analytics} screenName="space_upload_progress_screen" />
      <ProgressBackdrop coordinates={props.coordinates}>
        <HeaderBar
          title="Progress"
          style={{ marginTop: -safeAreaTopInset }}
          closeCallback={canClose ? () => close() : undefined}
        />
        <ScrollView bounces={false} contentContainerStyle={styles.content}>
          {error ? failure : steps}
        </ScrollView>
      </ProgressBackdrop>
      {props.isModalOpen && (
        <FTUENotificationModal enableNotifications={enableNotifications} hide={hidePrompt} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { gap: 24, paddingHorizontal: 32, paddingBottom: 32 },
  steps: { alignSelf: 'center', width: 230, gap: 28, marginVertical: 16 },
  warning: { alignItems: 'center', gap: 8 },
  failure: { gap: 32, marginTop: 125 },
});
