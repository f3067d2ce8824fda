import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { secureImageUrl } from '#/core/config/secureImageUrl';
import { getThumbnailUrlFromTrailerID } from '#/data/spaces/spaceHelpers';
import type { Notification } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { RemoteImage } from '#/ui/RemoteImage';
import { getTimeDiff } from '#/ui/timeDiff';
import { describeNotification, type RowImage } from './describeNotification';

const NBSP = '\u00a0';
/** Allows a line break: a long username and the next two words do not fit on one line of a narrow screen. */
const BREAKABLE_GAP = `${NBSP}\u200b`;
const TEXT = { size: 14, lineHeight: 24, color: Colors.Black };

/** The length above which a text is aligned to the top, by the number of images in the row. */
const LONG_TEXT = [50, 40, 30] as const;

export interface NotificationActions {
  onPress(notification: Notification): void;
  goToUserProfile(notification: Notification): void;
  goToCapture(spaceID: string): void;
}

interface Props {
  notification: Notification;
  /** The status as shown, which stays unread while the screen is open. */
  isUnread: boolean;
  actions: NotificationActions;
}

function renderImage(
  image: RowImage | undefined,
  testID: string,
  { notification, actions }: Props,
): ReactNode {
  const button = (uri: string, label: string, borderRadius: number, onPress: () => void) => (
    <Touchable testID={testID} label={label} onPress={onPress}>
      <RemoteImage uri={secureImageUrl(uri)} resizeMode="cover" style={[styles.image, { borderRadius }]} />
    </Touchable>
  );
  if (image?.kind === 'space' && image.space?.trailerPlaybackID) {
    const { id = '', name, trailerPlaybackID } = image.space;
    return button(getThumbnailUrlFromTrailerID(trailerPlaybackID), name ?? 'Space', 12, () =>
      image.opens === 'row' ? actions.onPress(notification) : actions.goToCapture(id),
    );
  }
  if (image?.kind === 'sender' && notification.from?.profileUrl) {
    const { profileUrl, username } = notification.from;
    const label = username ? `Profile of ${username}` : 'Profile';
    return button(profileUrl, label, 24, () => actions.goToUserProfile(notification));
  }
  return null;
}

export const NotificationRow = memo(function NotificationRow(props: Props) {
  const { notification, isUnread, actions } = props;
  const content = describeNotification(notification);
  if (!content) return null;

  const { before, text, after } = content;
  const left = renderImage(content.left, 'image_left', props);
  const right = renderImage(content.right, 'image_right', props);
  const isFailure = content.left?.kind === 'failure';
  const isLong = [before, text, after].join('').length > LONG_TEXT[left && right ? 2 : left || right ? 1 : 0];
  return (
    // A link, because a button must not contain the images' buttons.
    <Pressable
      role="link"
      testID={`notification_${notification.topic}`}
      onPress={() => actions.onPress(notification)}
      style={({ pressed }) => [styles.row, isLong && styles.long, pressed && styles.pressed]}
    >
      {isUnread && <View testID="unread_indicator" aria-label="Unread" style={styles.dot} />}
      {left}
      {isFailure && (
        <View style={[styles.image, styles.failure]}>
          <Text bold size={20} color={Colors.Red}>
            !
          </Text>
        </View>
      )}
      <Text {...TEXT} style={[styles.text, (Boolean(left) || isFailure) && styles.besideImage]}>
        {!!before && (
          <Text {...TEXT} bold>
            {before + BREAKABLE_GAP}
          </Text>
        )}
        {text + NBSP}
        {!!after && (
          <Text {...TEXT} bold>
            {after + NBSP}
          </Text>
        )}
        <Text {...TEXT} color={Colors.Grey}>
          {getTimeDiff(notification.createdAt)}
        </Text>
      </Text>
      {right}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingVertical: 12, paddingHorizontal: 24 },
  long: { alignItems: 'flex-start' },
  pressed: { opacity: 0.6 },
  text: { flex: 1, minWidth: 0, marginRight: 24 },
  besideImage: { marginLeft: 8 },
  image: { width: 48, height: 48, backgroundColor: Colors.GreyLight2 },
  failure: { borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  dot: {
    position: 'absolute',
    top: 32,
    left: 8,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: Colors.Pink,
  },
});
