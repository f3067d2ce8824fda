import { useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AuthContext } from '#/app/contexts/AuthContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { UploadActionsContext } from '#/app/contexts/UploadManagerContext';
import { useBackButton } from '#/app/navigation/useBackButton';
import { COPIES } from '#/core/constants/COPIES';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { SheetToast } from '#/feeds/sheetParts';
import { keyboard } from '#/platform/keyboard';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { TextInput } from '#/ui/appKit/TextInput';
import { ToggleButton } from '#/ui/appKit/ToggleButton';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { useAnnouncement } from '#/ui/useAnnouncement';
import { HeaderPage } from '../HeaderPage';
import {
  type DeleteAccountState,
  reasonList,
  STEPS,
  useDeleteAccountController,
} from './useDeleteAccountController';

const BODY = { size: 16, lineHeight: 24, color: Colors.Black };
const HINT = { size: 14, lineHeight: 20, color: Colors.Grey };

function ReasonStep({
  reasons,
  toggleReason,
  deleteDetail,
  setDeleteDetail,
  goToConfirmStep,
}: DeleteAccountState) {
  return (
    <>
      <Text {...BODY}>{COPIES.TRY_TO_IMPROVE}</Text>
      <View>
        <Text {...BODY} bold>
          Reason for Leaving
        </Text>
        <Text {...HINT}>{COPIES.SELECT_ONE}</Text>
      </View>
      <View style={styles.pills}>
        {reasonList.map((reason) => (
          <ToggleButton
            key={reason}
            // The kit's active style is the white one.
            isActive={!reasons.includes(reason)}
            selected={reasons.includes(reason)}
            activeLabel={reason}
            inActiveLabel={reason}
            showIcons={false}
            activeButtonStyle={styles.pill}
            inActiveButtonStyle={[styles.pill, styles.selected]}
            onToggle={() => toggleReason(reason)}
          />
        ))}
      </View>
      <View>
        <Text {...HINT}>{COPIES.PLEASE_EXPLAIN}</Text>
        <TextInput
          testID="delete_detail_input"
          label={COPIES.PLEASE_EXPLAIN}
          multiline
          blurOnSubmit
          value={deleteDetail}
          onChangeText={setDeleteDetail}
          onSubmitEditing={keyboard.dismiss}
          style={{ input: styles.input }}
        />
      </View>
      {reasons.length === 1 && (
        <PrimaryButton largeText text="Next" testID="next_button" onPress={goToConfirmStep} />
      )}
    </>
  );
}

function ConfirmStep({ deleteAccount, error }: DeleteAccountState) {
  useAnnouncement(error && COPIES.ERROR_DELETING);
  return (
    <>
      <Text {...BODY}>{COPIES.TO_CONTINUE}</Text>
      <Text {...BODY} bold>
        {COPIES.ONCE_YOU_DELETE}
      </Text>
      <PrimaryButton
        largeText
        noGradient
        text="DELETE ACCOUNT"
        testID="confirm_delete_button"
        onPress={deleteAccount}
        style={{ button: styles.delete }}
      />
      {error && (
        <View role="alert">
          <Text {...HINT} color={Colors.Red} selectable>
            {COPIES.ERROR_DELETING}
          </Text>
        </View>
      )}
    </>
  );
}

/** Asks why the user is leaving, then deletes the account. */
export function DeleteAccountScreenComponent({ navigator }: PropsOfScreen<'DELETE_ACCOUNT'>) {
  const { username } = useContext(LoggedInContext);
  const { device, version } = useContext(DeviceInfoContext);
  const { deleteAccount } = useContext(AuthContext);
  const { deleteOwnSessions } = useContext(UploadActionsContext);
  const state = useDeleteAccountController({
    analytics: useContext(AnalyticsContext),
    goBack: () => navigator.popScreen(),
    async deleteAccount(input) {
      await deleteAccount(input);
      await deleteOwnSessions();
    },
    deviceInfoDevice: device,
    deviceInfoVersion: version,
  });
  useBackButton(state.goBack);
  return (
    <HeaderPage
      screenName="delete_account_screen"
      header={<HeaderBar title="Delete Account" backCallback={state.goBack} />}
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
        <Text {...BODY}>
          <Text {...BODY} bold>
            Account:
          </Text>
          {` @${username ?? ''}`}
        </Text>
        {state.deleteStep === STEPS.REASON ? <ReasonStep {...state} /> : <ConfirmStep {...state} />}
      </ScrollView>
      <KeyboardSpacer />
      {state.notificationMessage && (
        <SheetToast
          message={state.notificationMessage}
          color={Colors.Purple}
          timeout={3000}
          bottom={24}
          onHidden={state.resetNotificationState}
        />
      )}
    </HeaderPage>
  );
}

const styles = StyleSheet.create({
  content: { padding: 24, gap: 20 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  pill: {
    height: 36,
    paddingHorizontal: 16,
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 18,
    borderColor: Colors.Purple,
  },
  selected: { backgroundColor: Colors.Purple },
  input: {
    height: 72,
    marginTop: 4,
    fontSize: 16,
    fontFamily: 'DIN2014-Regular',
    textAlignVertical: 'top',
    borderBottomColor: Colors.GreyMediumLight,
  },
  delete: { backgroundColor: Colors.Pink },
});
