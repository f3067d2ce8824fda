import { FlatList, StyleSheet } from 'react-native';
import { screen } from '#/platform/screen';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { RemoteImage } from '#/ui/RemoteImage';
import { ICONS_PATH, NotesConstants } from '../NotesConstants';
import { type ClientNote, noteHasContent } from '../store/ClientNote';

const BADGE_SIZE = 30;
/** Leaves room above the list for the tap that closes it. */
const MAX_HEIGHT_SHARE = 0.6;

/** All notes of the space, one row each. The rows take no presses. */
export function NoteSummaryList({ notes }: { notes: readonly ClientNote[] }) {
  const size = {
    width: NotesConstants.NOTE_CARD_SUMMARY_WIDTH + BADGE_SIZE,
    maxHeight: screen.window().height * MAX_HEIGHT_SHARE,
  };
  return (
    <KzView stopEventPropagation pointerEvents="auto" style={[styles.list, size]}>
      <FlatList
        data={notes}
        keyExtractor={({ id }) => id}
        contentContainerStyle={styles.rows}
        renderItem={({ item, index }) => <NoteSummary note={item} order={index + 1} />}
      />
    </KzView>
  );
}

/** @public */
export function NoteSummary({ note, order }: { note: ClientNote; order: number }) {
  return (
    <KzView pointerEvents="auto" style={styles.row}>
      {note.media.length > 0 && (
        <KzView style={styles.thumbnails}>
          {note.media.map(({ id, mediaData }) => (
            <KzView key={id} style={styles.thumbnail}>
              {mediaData !== '' && <RemoteImage uri={mediaData} style={styles.image} />}
            </KzView>
          ))}
        </KzView>
      )}
      {noteHasContent(note) ? (
        <KzText numberOfLines={1} style={styles.text}>
          {note.title || note.body}
        </KzText>
      ) : (
        <NoteSummaryIcon />
      )}
      <OrderBadge order={order} size={BADGE_SIZE} />
    </KzView>
  );
}

/** The placeholder for a note without content. @public */
export function NoteSummaryIcon() {
  return (
    <RemoteImage uri={`${ICONS_PATH}/note_icon.png`} accessibilityLabel="Empty note" style={styles.icon} />
  );
}

/** Centred on its parent's right edge. @public */
export function OrderBadge({ order, size }: { order: number; size: number }) {
  const radius = Math.floor(size / 2);
  return (
    <KzView style={[styles.badgeSlot, { right: -radius }]}>
      <KzView style={[styles.badge, { width: size, height: size, borderRadius: radius }]}>
        <KzText style={styles.badgeText}>{order}</KzText>
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  list: { alignSelf: 'center', marginBottom: NotesConstants.NOTE_CARD_BOTTOM_PADDING },
  rows: { gap: 5, paddingHorizontal: BADGE_SIZE / 2 },
  row: {
    minHeight: Constants.buttonHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    paddingRight: 10 + BADGE_SIZE / 2,
    borderRadius: 15,
    backgroundColor: Colors.transparentBackground,
  },
  // Six thumbnails shrink to leave room for the text.
  thumbnails: { flexDirection: 'row', gap: 2, maxWidth: '70%' },
  thumbnail: { width: Constants.buttonWidth, height: Constants.buttonHeight, flexShrink: 1 },
  image: { flex: 1, borderRadius: Constants.innerRadius },
  text: { flex: 1, fontSize: NotesConstants.BODY_FONT_SIZE },
  icon: { width: Constants.iconSize, height: Constants.iconSize },
  badgeSlot: { position: 'absolute', top: 0, bottom: 0, justifyContent: 'center' },
  badge: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.white },
  badgeText: { color: Colors.black },
});
