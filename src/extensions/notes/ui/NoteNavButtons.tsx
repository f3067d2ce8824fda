import { StyleSheet } from 'react-native';
import { KzView } from '#/ui/panelKit/KzView';
import { ICONS_PATH } from '../NotesConstants';
import { IconButton } from './IconButton';

interface NoteNavButtonsProps {
  showNote: boolean;
  showNextPreviousButtons: boolean;
  showToggleNoteButton: boolean;
  previousNoteCb: () => void;
  toggleNoteCb: () => void;
  nextNoteCb: () => void;
}

const button = (label: string, icon: string, onPress: () => void) => (
  <IconButton label={label} icon={`${ICONS_PATH}/${icon}`} size={42} iconSize={22} onPress={onPress} />
);

/** Previous, show or hide, and next. */
export function NoteNavButtons({
  showNote,
  showNextPreviousButtons,
  showToggleNoteButton,
  previousNoteCb,
  toggleNoteCb,
  nextNoteCb,
}: NoteNavButtonsProps) {
  return (
    <KzView stopEventPropagation pointerEvents="auto" style={styles.row}>
      {showNextPreviousButtons && button('Previous note', 'back_arrow.png', previousNoteCb)}
      {showToggleNoteButton &&
        (showNote
          ? button('Hide note', 'collapse.png', toggleNoteCb)
          : button('Show note', 'expand.png', toggleNoteCb))}
      {showNextPreviousButtons && button('Next note', 'forward_arrow.png', nextNoteCb)}
    </KzView>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'center', flexDirection: 'row', gap: 12, marginTop: 4, marginBottom: 12 },
});
