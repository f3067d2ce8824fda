import { TrailerThumbnail } from '../TrailerThumbnail';
import { TileSquare } from '../tiles/TileSquare';

interface Props {
  playbackID?: string | null;
  buttonText: string;
  onPress(): void;
}

export function SpaceEditThumbnail({ playbackID, buttonText, onPress }: Props) {
  return (
    <TileSquare
      testID="edit_thumbnail"
      size={108}
      radius={24}
      label="Edit in 3D"
      actionText={buttonText}
      onPress={onPress}
    >
      <TrailerThumbnail playbackID={playbackID} />
    </TileSquare>
  );
}
