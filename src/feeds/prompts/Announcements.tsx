import { useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useBackButton } from '#/app/navigation/useBackButton';
import { COPIES } from '#/core/constants/COPIES';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { DialogView } from '#/ui/DialogView';
import { AnnouncementsContext } from './AnnouncementsContext';
import type { Announcement } from './useSeenAnnouncements';

interface Props {
  announcements: readonly Announcement[];
  markSeen: (id: Announcement['id']) => void;
  goToURLScreen: (url: string) => void;
}

/** A modal card with the first announcement of the list. @public */
export function AnnouncementsPresentational({ announcements: [first], markSeen, goToURLScreen }: Props) {
  const { safeAreaTopInset, safeAreaBottomInset } = useContext(DimensionsContext);
  useBackButton(() => first && markSeen(first.id), !!first);
  if (!first) return null;
  const { id, title, content, url } = first;
  return (
    <View
      style={[
        styles.backdrop,
        { paddingTop: 92 + safeAreaTopInset, paddingBottom: 48 + safeAreaBottomInset },
      ]}
    >
      <DialogView
        role="alertdialog"
        label={title || 'Announcement'}
        onDismiss={() => markSeen(id)}
        testID="announcement"
        style={styles.card}
      >
        <View style={styles.bell}>
          <Icon name="bell-solid" size={36} color={Colors.Purple} />
        </View>
        {title ? (
          <Text bold size={18} lineHeight={24} color={Colors.Black} textAlign="center" style={styles.title}>
            {title}
          </Text>
        ) : null}
        {content ? (
          <ScrollView style={styles.content}>
            <Text size={14} lineHeight={24} color={Colors.Grey} textAlign="center">
              {content}
            </Text>
          </ScrollView>
        ) : null}
        <PrimaryButton
          small
          text={COPIES.ANNOUNCEMENT_OKAY}
          onPress={() => markSeen(id)}
          style={{ button: styles.okay }}
        />
        {url ? (
          <Touchable onPress={() => goToURLScreen(url)} style={styles.learnMore}>
            <Text bold size={14} color={Colors.Grey}>
              {COPIES.ANNOUNCEMENT_LEARN_MORE}
            </Text>
          </Touchable>
        ) : null}
      </DialogView>
    </View>
  );
}

/** Shows the oldest unseen announcement over its parent. */
export function Announcements({ goToURLScreen }: Pick<Props, 'goToURLScreen'>) {
  const { enableAnnouncementModals } = useContext(FlagsContext).settings;
  const { unseenAnnouncements, markSeen } = useContext(AnnouncementsContext);
  if (!enableAnnouncementModals) return null;
  return (
    <AnnouncementsPresentational
      announcements={unseenAnnouncements}
      markSeen={markSeen}
      goToURLScreen={goToURLScreen}
    />
  );
}

const styles = StyleSheet.create({
  backdrop: {
    position: 'absolute',
    inset: 0,
    justifyContent: 'center',
    paddingHorizontal: 60,
    backgroundColor: 'rgba(9, 16, 43, 0.55)',
  },
  card: { flexShrink: 1, padding: 24, paddingTop: 48, borderRadius: 16, backgroundColor: Colors.White },
  bell: {
    position: 'absolute',
    top: -44,
    alignSelf: 'center',
    width: 88,
    height: 88,
    borderRadius: 44,
    borderWidth: 8,
    borderColor: Colors.White,
    backgroundColor: Colors.GreyLight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { marginTop: 4 },
  content: { flexGrow: 0, marginTop: 8 },
  okay: { marginTop: 24 },
  learnMore: { height: 48, marginBottom: -16, alignItems: 'center', justifyContent: 'center' },
});
