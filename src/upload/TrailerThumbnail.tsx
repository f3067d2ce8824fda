import { StyleSheet } from 'react-native';
import { getThumbnailUrlFromTrailerID } from '#/data/spaces/spaceHelpers';
import { RemoteImage } from '#/ui/RemoteImage';

/** Fills its parent with the first frame of a trailer. */
export function TrailerThumbnail({ playbackID }: { playbackID?: string | null }) {
  if (!playbackID) return null;
  const uri = getThumbnailUrlFromTrailerID(playbackID);
  return <RemoteImage uri={uri} resizeMode="cover" style={StyleSheet.absoluteFill} />;
}
