import { StyleSheet } from 'react-native';
import { type ExtensionMode, ExtensionModes } from '#/editor/contract/ExtensionModes';
import { ButtonWrapper } from '#/ui/panelKit/ButtonWrapper';
import { Constants } from '#/ui/panelKit/Constants';
import { KzView } from '#/ui/panelKit/KzView';
import { RemoteImage } from '#/ui/RemoteImage';
import { NotesConstants } from '../NotesConstants';
import type { SpatialNotesExtension } from '../SpatialNotesExtension';
import type { ClientNoteMedia } from '../store/ClientNote';
import { IconButton } from './IconButton';
import { PANEL_BUTTON_SIZE, TrashButton } from './NoteEditPanel';
import { usePress } from './usePress';

/** @public */
export const shouldDisableMediaButton = (mediaCount: number): boolean => mediaCount === 1;
export const isEditMode = (mode: ExtensionMode): boolean => mode === ExtensionModes.Edit;

interface EnlargedMediaViewProps {
  extension: SpatialNotesExtension;
  selectedMedia: ClientNoteMedia;
  nodeMediaCount: number;
  onClearMediaCb: () => void;
}

/** One image of the note, as wide as the card. A press shows the next one. */
export function EnlargedMediaView({
  extension,
  selectedMedia,
  nodeMediaCount,
  onClearMediaCb,
}: EnlargedMediaViewProps) {
  const side = NotesConstants.ENLARGED_NOTE_MEDIA_WIDTH;
  return (
    <KzView>
      <ButtonWrapper
        aria-label="Next image"
        style={{ width: side, height: side }}
        activeOpacity={NotesConstants.ENLARGED_NOTE_MEDIA_ACTIVE_OPACITY}
        disabled={shouldDisableMediaButton(nodeMediaCount)}
        onPress={extension.advanceMedia}
      >
        <RemoteImage uri={selectedMedia.mediaData} resizeMode="contain" style={styles.image} />
      </ButtonWrapper>
      <KzView style={styles.buttons}>
        {isEditMode(extension.mode) && (
          <TrashButton
            label="Remove image"
            showDeleteSpinner={extension.noteManager.hasMediaRemoveSpinner(selectedMedia.id)}
            onPress={extension.onShowConfimRemoveMediaDialog}
          />
        )}
        <IconButton
          label="Close image"
          icon={NotesConstants.X_ICON_URI}
          size={PANEL_BUTTON_SIZE}
          iconSize={Constants.smallIconSize}
          onPress={usePress(onClearMediaCb)}
        />
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  image: { flex: 1, borderRadius: Constants.innerRadius },
  buttons: { position: 'absolute', right: 10, bottom: 10, flexDirection: 'row', gap: 12 },
});
