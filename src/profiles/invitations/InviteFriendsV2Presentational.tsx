import { memo, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { IconPresentational } from '#/feeds/share/IconPresentational';
import type { ShareToApp } from '#/feeds/share/ShareToAppController';
import type { ShareApp } from '#/feeds/share/shareTargets';
import type { Contact } from '#/platform/contacts/types';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBarFlipped } from '#/ui/appKit/HeaderBarFlipped';
import { Icon } from '#/ui/appKit/icons/Icon';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { EmptyRow } from '#/ui/listRows';
import { HeaderPage } from '../HeaderPage';
import type { ContactsState } from './ContactsController';
import { getDisplayedName } from './contactList';
import { RowButton } from './RowButton';

const ROW_HEIGHT = 56;
const TITLE = { bold: true, size: 24, lineHeight: 30, color: Colors.Black };

interface Props extends ContactsState {
  deepLink: string;
  apps: Omit<ShareToApp, 'shareToApp'>;
  shareToApp(app: ShareApp): void;
  openShareNative(): void;
  openSMSApp(contact: Contact): void;
  goBack(): void;
}

function ShareTargets({ apps, shareToApp, openShareNative }: Props) {
  const targets = [
    ['text', 'Text', apps.loadingText, true],
    ['twitter', 'Twitter', apps.loadingTwitter, true],
    ['messenger', 'Messenger', apps.loadingMessenger, apps.hasMessenger],
    ['whatsapp', 'Whatsapp', apps.loadingWhatsapp, apps.hasWhatsapp],
  ] as const;
  return (
    <View style={styles.targets}>
      {targets.map(
        ([app, title, loading, isAvailable]) =>
          isAvailable && (
            <IconPresentational
              key={app}
              imageSource={`icon-${app}`}
              iconTitle={title}
              loading={loading}
              onPress={() => shareToApp(app)}
            />
          ),
      )}
      <IconPresentational imageSource="icon-more" iconTitle="More" onPress={openShareNative} />
    </View>
  );
}

const ContactRow = memo(function ContactRow(
  props: { contact: Contact; index: number } & Pick<Props, 'openSMSApp'>,
) {
  const { contact, index, openSMSApp } = props;
  return (
    <View style={styles.contact}>
      <Text size={14} lineHeight={20} color={Colors.Black} numberOfLines={1} style={styles.fill}>
        {getDisplayedName(contact)}
      </Text>
      <RowButton text="INVITE" testID={`invite_button_${index}`} onPress={() => openSMSApp(contact)} />
    </View>
  );
});

/** The referral link, the share targets and the contacts, as one virtual list. */
export function InviteFriendsV2Presentational(props: Props) {
  const { contacts, error, hasContactsLib, openSMSApp } = props;
  const [headerHeight, setHeaderHeight] = useState(0);
  const header = (
    <View style={styles.header} onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}>
      <Text {...TITLE}>Share your invitation link</Text>
      <View style={styles.linkBox}>
        <Text
          testID="referral_link"
          selectable
          size={14}
          lineHeight={20}
          color={Colors.Black}
          numberOfLines={1}
          style={styles.fill}
        >
          {props.deepLink}
        </Text>
        <Touchable label="Share" onPress={props.openShareNative} style={styles.share}>
          <Icon name="share" size={24} color={Colors.Purple} />
        </Touchable>
      </View>
      <ShareTargets {...props} />
      {hasContactsLib && (
        <>
          <View style={styles.rule} />
          <Text {...TITLE} testID="invite_contacts_title">
            Invite your contacts
          </Text>
          {!contacts && (
            <PrimaryButton
              text="FIND CONTACTS"
              testID="find_contacts_button"
              onPress={props.getAllContacts}
            />
          )}
        </>
      )}
      {!!error && (
        <Text size={14} lineHeight={20} color={Colors.Red}>
          {error}
        </Text>
      )}
    </View>
  );
  return (
    <HeaderPage
      screenName="invite_screen_v2"
      header={<HeaderBarFlipped title="Invite Friends" closeCallback={props.goBack} />}
      ruleHeight={1}
    >
      <FlatList
        testID={contacts ? 'contacts_list' : undefined}
        data={contacts}
        renderItem={({ item, index }) => <ContactRow contact={item} index={index} openSMSApp={openSMSApp} />}
        getItemLayout={(_, index) => ({
          index,
          length: ROW_HEIGHT,
          offset: headerHeight + index * ROW_HEIGHT,
        })}
        windowSize={5}
        contentContainerStyle={styles.content}
        ListHeaderComponent={header}
        ListEmptyComponent={contacts ? <EmptyRow text="No contacts with a phone number." /> : undefined}
      />
    </HeaderPage>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { paddingHorizontal: 24, paddingBottom: 48 },
  header: { paddingTop: 24, paddingBottom: 12, gap: 20 },
  linkBox: {
    height: 48,
    paddingLeft: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 12,
    backgroundColor: Colors.GreyLight2,
  },
  share: { padding: 12 },
  targets: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 12, marginHorizontal: -10 },
  rule: { height: 1, backgroundColor: Colors.GreyMediumLight },
  contact: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 16 },
});
