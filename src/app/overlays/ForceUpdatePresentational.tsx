import { StyleSheet } from 'react-native';
import { DialogView } from '#/ui/DialogView';
import { ErrorScreen } from '#/ui/screens/ErrorScreen';
import { AnalyticsTracker } from '../services/AnalyticsTracker';

/** Blocks an outdated app until it is updated. */
export function ForceUpdatePresentational({ openAppStore }: { openAppStore: () => void }) {
  return (
    <DialogView label="Update Required" style={styles.fill}>
      <AnalyticsTracker screenName="forceupdate_screen" trace="true" />
      <ErrorScreen
        title="Update Required"
        subTitle="We made some updates and fixed some things - please download our latest version."
        buttons={[{ id: 'update_button', text: 'Update', onPress: openAppStore }]}
      />
    </DialogView>
  );
}

const styles = StyleSheet.create({ fill: StyleSheet.absoluteFill });
