import { StyleSheet, View } from 'react-native';
import { getThumbnailUrlFromTrailerID } from '#/data/spaces/spaceHelpers';
import type { SpacesPreview } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { RemoteImage } from '#/ui/RemoteImage';
import { AssetURLs } from '../text/frameInfos';
import { getNumberTextShort } from '../text/spaceText';
import { ResultRow } from './ResultRow';

interface Props {
  icon: 'pin' | 'hashtag';
  name: string;
  spaces: SpacesPreview | null | undefined;
  onPress: () => void;
}

/** A place or a hashtag, with the thumbnail of its first space and the number of spaces. */
export function CollectionRow({ icon, name, spaces, onPress }: Props) {
  const playbackID = spaces?.edges[0]?.node.trailerPlaybackID;
  const uri = playbackID ? getThumbnailUrlFromTrailerID(playbackID) : AssetURLs.defaultThumbnail;
  const count = spaces?.totalCount ?? 0;
  return (
    <ResultRow
      title={name}
      subtitle={`${getNumberTextShort(count)} space${count === 1 ? '' : 's'}`}
      onPress={onPress}
      image={
        <View>
          <RemoteImage uri={uri} style={styles.thumbnail} />
          <View style={styles.badge}>
            <Icon name={icon} size={12} color={Colors.White} />
          </View>
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  thumbnail: { width: 48, height: 48, borderRadius: 12, backgroundColor: Colors.GreyLight2 },
  badge: {
    position: 'absolute',
    right: -6,
    bottom: -6,
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    borderColor: Colors.White,
    backgroundColor: Colors.Purple,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
