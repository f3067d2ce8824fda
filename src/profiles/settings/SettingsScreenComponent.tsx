import { useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { formatBuildNumber } from '#/accounts/formatBuildNumber';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { withNavigationActions } from '#/app/actions/withNavigationActions';
import { InAppBugReportContext } from '#/app/bugReports/InAppBugReportContext';
import { AuthContext } from '#/app/contexts/AuthContext';
import { CodePushContext } from '#/app/updates/CodePushContext';
import { settings } from '#/core/config/settings';
import { URL_DISCORD } from '#/core/constants/links';
import { DeviceInfoContext } from '#/core/device/DeviceInfoContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { PropsOfScreen } from '#/core/types/Navigator';
import { alerts } from '#/platform/alerts';
import { links } from '#/platform/links';
import { bugReports } from '#/platform/vendors/bugReports';
import { ChannelLogger } from '#/runtime/logging/log';
import { Animations } from '#/ui/appKit/Animations';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { HeaderPage } from '../HeaderPage';

const log = new ChannelLogger('Settings');

function openMail(address: string, topic: 'questions' | 'inquiry', query = ''): void {
  links
    .open(`mailto:${address}${query}`)
    .catch(() =>
      alerts.show('Oops!', `We couldn't find your email app. Please email your ${topic} to ${address}.`),
    );
}

const onFeedbackPress = () => openMail(settings.feedbackEmail, 'questions', '?subject=Help/Feedback');
const onReportPress = () => openMail(settings.moderationEmail, 'inquiry');
const openCommunity = () =>
  links.open(URL_DISCORD).catch((error) => log.warn('Failed to open the community link', error));

function Title({ text }: { text: string }) {
  return (
    <Text bold size={18} lineHeight={32} color={Colors.Black}>
      {text}
    </Text>
  );
}

function Link({ text, testID, onPress }: { text: string; testID: string; onPress(): unknown }) {
  return (
    <Touchable testID={testID} onPress={() => onPress()} style={styles.link}>
      <Text size={14} lineHeight={24} color={Colors.Purple}>
        {text}
      </Text>
    </Touchable>
  );
}

function SettingsScreen(_: PropsOfScreen<'SETTINGS'>) {
  const go = useContext(PlenoroNavigatorContext);
  const { advancedMode, enableAnimatedScreens } = useContext(FlagsContext).settings;
  const { version, buildNumber } = useContext(DeviceInfoContext);
  const { otaVersion } = useContext(CodePushContext).otaInfo;
  const { inAppBugReport } = useContext(InAppBugReportContext);
  const { logout } = useContext(AuthContext);

  const goBack = () => go.goBack(enableAnimatedScreens ? { transitionType: 'opacity' } : undefined);
  // A build without the bug report form takes reports by email.
  const onBugPress = () =>
    bugReports.isAvailable() ? inAppBugReport?.invokeBugReportUI() : onFeedbackPress();
  const onDeleteAccountPress = () =>
    go.goToDeleteAccount(enableAnimatedScreens ? Animations.Configs.ScreenSlideLeft : undefined);

  return (
    <HeaderPage screenName="settings_screen" header={<HeaderBar title="Settings" closeCallback={goBack} />}>
      <ScrollView testID="settings_screen_scrollview" contentContainerStyle={styles.content}>
        <View>
          <Title text="Help/Feedback" />
          <Link text="Report a bug?" testID="feedback_button" onPress={onBugPress} />
          <Link text="Questions & feedback" testID="feedback_button2" onPress={onFeedbackPress} />
          <Link text="Delete Account" testID="delete_account_button" onPress={onDeleteAccountPress} />
          <Link text="Report Content/User" testID="report_button" onPress={onReportPress} />
        </View>
        <View>
          <Title text="About" />
          <Text size={14} lineHeight={24} color={Colors.Grey}>
            Plenoro
          </Text>
          <Text testID="ota_version_text" size={14} lineHeight={24} color={Colors.Grey}>
            {`version ${version ?? ''} (${formatBuildNumber(buildNumber)}) ${otaVersion ? `OTA-${otaVersion}` : ''}`}
          </Text>
          <Link text="Privacy" testID="privacy_principles_button" onPress={go.goToPrivacyPrinciples} />
          <Link text="Community Guidelines" testID="community_button" onPress={go.goToCommunityGuidelines} />
          <Link text="Terms & Conditions" testID="terms_button" onPress={go.goToTermsAndConditions} />
          <Link text="Open Source Licenses" testID="licenses_button" onPress={go.goToLicenses} />
          <Link
            text="Join the Plenoro community on Discord"
            testID="discord_button"
            onPress={openCommunity}
          />
        </View>
        <View style={styles.buttons}>
          {advancedMode && (
            <PrimaryButton
              secondary
              largeText
              text="ADVANCED"
              testID="advanced_button"
              onPress={() => go.goToFlags()}
            />
          )}
          <PrimaryButton secondary largeText text="LOGOUT" testID="logout_button" onPress={() => logout()} />
        </View>
      </ScrollView>
    </HeaderPage>
  );
}

/** Help, legal pages, the app's version and logout. */
export const SettingsScreenComponent = withNavigationActions(SettingsScreen);

const styles = StyleSheet.create({
  content: { padding: 24, paddingBottom: 56, gap: 20 },
  link: { paddingVertical: 10 },
  buttons: { gap: 14 },
});
