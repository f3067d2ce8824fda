import { StyleSheet, View } from 'react-native';
import { useBackButton } from '#/app/navigation/useBackButton';
import type { Analytics } from '#/core/types/Analytics';
import { CloseButton, SheetTextButton } from '#/feeds/sheetParts';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { DialogView } from '#/ui/DialogView';
import { Reveal } from './Reveal';

const HEIGHT = 251;

const UNLISTED = { title: 'Update Video', question: 'Would you like us to make you a new video preview?' };
const PUBLIC = {
  title: 'Update Video and Feed',
  question: 'Would you like us to make you a new video preview and update the feed?',
};

interface Props {
  isUnpublishedOrPersonal: boolean;
  inRepublish: boolean;
  closePopup(): void;
  goBack(): void;
  confirm(): void;
  analytics: Pick<Analytics, 'logEvent'>;
}

/** Asks the creator whether the service should render a new trailer for the changed space. */
export function RemotePlayRepublishPopup(props: Props) {
  const { title, question } = props.isUnpublishedOrPersonal ? UNLISTED : PUBLIC;
  useBackButton(props.closePopup, props.inRepublish);

  function decline() {
    props.goBack();
    props.analytics.logEvent('no_update_space_trailer');
  }

  return (
    <Reveal
      isOpen={props.inRepublish}
      property="translateY"
      valueExpanded={0}
      valueCollapsed={HEIGHT}
      duration={300}
      testID="republish_popup"
      style={styles.panel}
    >
      <DialogView
        label={title}
        isOpen={props.inRepublish}
        onDismiss={props.closePopup}
        style={styles.content}
      >
        <View style={styles.header}>
          <Text bold size={18} lineHeight={24} color={Colors.Black}>
            {title}
          </Text>
          <CloseButton testID="close_republish_button" onPress={props.closePopup} />
        </View>
        <Text size={16} lineHeight={24} color={Colors.GreyDark} style={styles.question}>
          {question}
        </Text>
        <View style={styles.buttons}>
          <SheetTextButton text="NOT NOW" testID="not_now_button" onPress={decline} />
          <PrimaryButton
            small
            text="UPDATE"
            testID="update_button"
            onPress={() => props.confirm()}
            style={{ button: styles.update }}
          />
        </View>
      </DialogView>
    </Reveal>
  );
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: HEIGHT,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: Colors.White,
  },
  content: { flex: 1 },
  header: { height: 72, paddingHorizontal: 24, justifyContent: 'center' },
  question: { flex: 1, paddingHorizontal: 24 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', paddingRight: 24, paddingBottom: 48 },
  update: { width: 144 },
});
