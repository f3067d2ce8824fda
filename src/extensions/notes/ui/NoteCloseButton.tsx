import { StyleSheet } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { KzView } from '#/ui/panelKit/KzView';
import { NotesConstants, UITestIDs } from '../NotesConstants';
import { IconButton } from './IconButton';
import { usePress } from './usePress';

/** Positioned above the card, overlapping its top right corner. */
export function NoteCloseButton({ onPress }: { onPress: () => void }) {
  return (
    <KzView style={[styles.row, { width: NotesConstants.NOTE_CARD_WIDTH }]}>
      <IconButton
        label="Close note"
        testID={UITestIDs.NoteCloseButton}
        icon={NotesConstants.X_ICON_URI}
        size={30}
        iconSize={21}
        styleOverrides={SOLID}
        onPress={usePress(onPress)}
      />
    </KzView>
  );
}

const SOLID = { button: { backgroundColor: Colors.black } };

const styles = StyleSheet.create({
  row: {
    alignSelf: 'center',
    flexDirection: 'row',
    justifyContent: 'flex-end',
    marginBottom: -12,
    zIndex: 1,
  },
});
