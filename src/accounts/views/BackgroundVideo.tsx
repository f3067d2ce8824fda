import { StyleSheet, View } from 'react-native';
import { settings } from '#/core/config/settings';
import { isRefusal, useRepeatedRead } from '#/data/client/useRepeatedRead';
import { useWatchedQuery } from '#/data/client/useWatchedQuery';
import { SpaceFeed } from '#/data/documents/feed';
import { nodesOf } from '#/data/lists/connections';
import { LinearGradient } from '#/platform/gradient';
import { BrandBackground } from '#/ui/appKit/BrandBackground';
import { Video } from '#/ui/mobile/Video';

const VARIABLES = { filters: { type: 'BEST', first: 3 } } as const;
const SCRIM_COLORS = [
  'rgba(9,16,43,0.4)',
  'rgba(9,16,43,0)',
  'rgba(9,16,43,0.62)',
  'rgba(9,16,43,0.94)',
] as const;
const SCRIM_LOCATIONS = [0, 0.25, 0.62, 1] as const;

/** A background video of a captured place. Shows the brand gradient until it loads. */
export function BackgroundVideo({ index = 0 }: { index?: number }) {
  const { data, error } = useWatchedQuery(SpaceFeed, { variables: VARIABLES });
  useRepeatedRead(SpaceFeed, VARIABLES, { skip: !error || isRefusal(error) });
  const trailers = nodesOf(data?.getSpaceFeed).flatMap(({ trailerPlaybackID }) => trailerPlaybackID ?? []);
  const id = trailers[index % trailers.length];
  return (
    <View style={[StyleSheet.absoluteFill, styles.container]}>
      <BrandBackground style={StyleSheet.absoluteFill} />
      {id && (
        <Video
          key={id}
          // A file plays immediately; a stream would first have to load its player.
          source={{ uri: `${settings.streamUrl}/${id}/high.mp4` }}
          poster={`${settings.imageUrl}/${id}/thumbnail.png?time=0`}
          posterResizeMode="cover"
          resizeMode="cover"
          mountVideo
          muted
          loop
          disableFocus
          hideShutterView
          style={StyleSheet.absoluteFill}
        />
      )}
      <LinearGradient colors={SCRIM_COLORS} locations={SCRIM_LOCATIONS} style={StyleSheet.absoluteFill} />
    </View>
  );
}

const styles = StyleSheet.create({ container: { pointerEvents: 'none' } });
