import { StyleSheet } from 'react-native';
import { ViewStyles } from '#/editor/presets/ViewStyles';
import { useWindowSize } from '#/ui/appKit/useWindowSize';
import { KeyboardSpacer } from '#/ui/panelKit/KeyboardSpacer';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import { MobileFriendlyTextInputTracker } from '#/ui/panelKit/MobileFriendlyTextInputTracker';
import { Spacer } from '#/ui/panelKit/Spacer';
import { NotesConstants } from '../NotesConstants';
import type { SpatialNotesExtension } from '../SpatialNotesExtension';
import { isEditMode } from './EnlargedMediaView';
import { NoteCard } from './NoteCard';
import { NoteCloseButton } from './NoteCloseButton';
import { NoteCreateView } from './NoteCreateView';
import { NoteNavButtons } from './NoteNavButtons';
import { NoteSummaryList } from './NoteSummaryList';
import { noteDialogs } from './noteDialogs';
import { usePress } from './usePress';

interface Props {
  extension: SpatialNotesExtension;
}

/** The panel of the notes extension. While a dialog shows, nothing else does. */
export function SpatialNotesUI({ extension }: Props) {
  // Renders again when the window is resized: the widths follow it.
  useWindowSize();
  const { state } = extension;
  const dialogs = noteDialogs(extension);
  if (dialogs.length > 0) {
    return (
      <KzView style={ViewStyles.extension}>
        {dialogs}
        <Spacer size={150} />
      </KzView>
    );
  }
  return (
    <KzView style={ViewStyles.extension}>
      <Catcher extension={extension} />
      <MobileFriendlyTextInputTracker>
        {({ isTextInputOpened }) => <TextBlock extension={extension} isTyping={isTextInputOpened} />}
      </MobileFriendlyTextInputTracker>
      {isEditMode(extension.mode) && !state.currentNote && (
        <NoteCreateView
          scene={extension.api.scene}
          noteCount={state.noteCount}
          minDurationToBeADrag={extension.cameraController.rotateConfig().dragDurationThreshold}
          onPress={extension.onCreateNoteUIPress}
          onPressIn={extension.onCreateNoteUIPressIn}
          onPressOut={extension.onCreateNoteUIPressOut}
          onPressMove={extension.onCreateNoteUIPressMove}
          onPressRelease={extension.onCreateNoteUIPressRelease}
          onPressCancel={extension.onCreateNoteUIPressCancel}
        />
      )}
    </KzView>
  );
}

/** Keeps touches beside the card from the scene while the user types, or while an image or the list is open. */
function Catcher({ extension }: Props) {
  const onPress = usePress(() => {
    const { showNoteSummaryView, noteIsMinimized } = extension.state;
    // The list hides the card, and with it the button that toggles the list.
    if (showNoteSummaryView) extension.onToggleListView();
    else if (noteIsMinimized) extension.closeNote();
    else extension.setState({ selectedMedia: null });
  });
  const { isEditingTitle, isEditingBody, selectedMedia, showNoteSummaryView } = extension.state;
  if (isEditingTitle || isEditingBody) {
    return <KzView stopEventPropagation pointerEvents="auto" style={styles.catcher} />;
  }
  if (!selectedMedia && !showNoteSummaryView) return null;
  return (
    <KzView stopEventPropagation style={styles.catcher}>
      <KzTouchableOpacity aria-label="Back to the note" style={styles.fill} onPress={onPress} />
    </KzView>
  );
}

function TextBlock({ extension, isTyping }: Props & { isTyping: boolean }) {
  const { currentNote, showNote, noteIsMinimized, showNoteSummaryView, noteWasEdited } = extension.state;
  const isEditing = isEditMode(extension.mode);
  const hasContent = extension.currentNoteHasContent();
  const hasOthers = extension.noteManager.count() > 1;
  const showsCard = showNote && !showNoteSummaryView && (isEditing || (hasContent && !noteIsMinimized));
  return (
    <KzView style={isTyping && styles.lowered}>
      {currentNote && showsCard && (
        <KzView>
          <NoteCloseButton onPress={() => extension.closeNote()} />
          <NoteCard
            key={currentNote.id}
            extension={extension}
            note={currentNote}
            wasEdited={noteWasEdited}
            onTitleChangedCb={extension.onChangeTitle}
            onBodyChangedCb={extension.onChangeBodyText}
            onMediaAddedCb={(image) => extension.onMediaAdded(currentNote.id, image)}
            onClearMediaCb={() => extension.setState({ selectedMedia: null })}
          />
          <Spacer size={NotesConstants.NOTE_CARD_BOTTOM_PADDING} />
          <KeyboardSpacer />
        </KzView>
      )}
      {isEditing && showNoteSummaryView && <NoteSummaryList notes={extension.getSortedNotes()} />}
      {currentNote && !isEditing && !isTyping && (
        <NoteNavButtons
          showNote={!noteIsMinimized}
          showNextPreviousButtons={hasOthers}
          showToggleNoteButton={hasOthers || hasContent}
          previousNoteCb={extension.onPreviousNote}
          toggleNoteCb={extension.onToggleNote}
          nextNoteCb={extension.onNextNote}
        />
      )}
    </KzView>
  );
}

const styles = StyleSheet.create({
  // Larger than any screen, wherever the panel is.
  catcher: { position: 'absolute', width: 100000, height: 100000, left: -50000, bottom: -50000 },
  fill: { flex: 1, cursor: 'auto' },
  lowered: { marginBottom: NotesConstants.NOTE_CARD_OFFSET_WHEN_KEYBOARD_IS_OPEN },
});
