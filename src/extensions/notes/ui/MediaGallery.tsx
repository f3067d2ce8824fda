import { StyleSheet } from 'react-native';
import { messageOf } from '#/core/messageOf';
import { alerts } from '#/platform/alerts';
import { ButtonWrapper } from '#/ui/panelKit/ButtonWrapper';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { Grid, GridStyles } from '#/ui/panelKit/Grid';
import { ImageFilePicker, type PickedImage } from '#/ui/panelKit/ImageFilePicker';
import { KzView } from '#/ui/panelKit/KzView';
import { Spinner } from '#/ui/panelKit/Spinner';
import { RemoteImage } from '#/ui/RemoteImage';
import { NotesConstants } from '../NotesConstants';
import type { ClientNoteMedia } from '../store/ClientNote';
import { usePress } from './usePress';

interface MediaGalleryProps {
  mediaList: readonly ClientNoteMedia[];
  selectMediaCb: (media: ClientNoteMedia) => void;
  onMediaAddedCb: (image: PickedImage) => void;
  requestCameraPermissions: () => void;
  isEditing: boolean;
  numColumns?: number;
  /** The number of uploads in progress. */
  spinnerCount: number;
}

const ADD = 'add';

/** The thumbnails of a note's images, and in Edit the button that adds one. */
export function MediaGallery({
  mediaList,
  selectMediaCb,
  onMediaAddedCb,
  requestCameraPermissions,
  isEditing,
  numColumns = 2,
  spinnerCount,
}: MediaGalleryProps) {
  const cells: { key: string; media?: ClientNoteMedia }[] = [
    ...mediaList.map((media) => ({ key: media.id, media })),
    ...Array.from({ length: spinnerCount }, (_, i) => ({ key: `upload-${i}` })),
  ];
  if (isEditing && cells.length < NotesConstants.MAX_MEDIA_PER_NOTE) cells.push({ key: ADD });
  if (cells.length === 0) return null;

  const renderCell = ({ item: { key, media } }: { item: (typeof cells)[number] }) => {
    if (key === ADD) {
      return (
        <ImageFilePicker
          imagePickerTitle="Pick an image to add to your note!"
          maxSide={NotesConstants.MAX_IMAGE_SIDE}
          styleOverrides={NO_MARGIN}
          onPress={requestCameraPermissions}
          onPickedCb={onMediaAddedCb}
          // Android's web view cannot read every photo of the phone, such as one in the HEIC format.
          onErrorCb={(error) => alerts.show('The image was not added', messageOf(error))}
        />
      );
    }
    return media?.mediaData ? (
      <Thumbnail
        label={`Image ${mediaList.indexOf(media) + 1}`}
        uri={media.mediaData}
        onPress={() => selectMediaCb(media)}
      />
    ) : (
      <KzView style={[styles.cell, styles.ground]}>
        <Spinner />
      </KzView>
    );
  };
  return (
    <Grid
      // A list cannot change its number of columns.
      key={numColumns}
      data={cells}
      numColumns={numColumns}
      spacing={3}
      renderItem={renderCell}
      style={GridStyles.clear}
      contentContainerStyle={styles.rows}
      keyboardShouldPersistTaps="always"
    />
  );
}

function Thumbnail({ label, uri, onPress }: { label: string; uri: string; onPress: () => void }) {
  return (
    <ButtonWrapper aria-label={label} style={styles.cell} onPress={usePress(onPress)}>
      <RemoteImage uri={uri} resizeMode="contain" style={[styles.cell, styles.ground]} />
    </ButtonWrapper>
  );
}

const NO_MARGIN = { button: { margin: 0 } };

const styles = StyleSheet.create({
  rows: { alignItems: 'flex-start' },
  cell: {
    width: Constants.filePickerSize,
    height: Constants.filePickerSize,
    borderRadius: Constants.innerRadius,
  },
  ground: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.darkNavyBlue },
});
