import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { getCityStateText } from '#/data/spaces/spaceHelpers';
import type { SpaceMin } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { ErrorRow } from '#/ui/listRows';
import { getTimeDiff } from '#/ui/timeDiff';
import { TrailerThumbnail } from '../TrailerThumbnail';
import { TileSquare } from '../tiles/TileSquare';

export interface RemixParentHeaderProps {
  parentSpace: SpaceMin | null;
  parentSpaceLoading: boolean;
  hasParentFailed: boolean;
  /** Requests again what could not be loaded. */
  retry(): void;
  goToCreator(): void;
  goToParentSpace(): void;
}

export function RemixParentHeader({
  parentSpace: parent,
  parentSpaceLoading,
  ...props
}: RemixParentHeaderProps) {
  if (!parent) {
    return (
      <View style={[styles.header, styles.center]}>
        {parentSpaceLoading ? (
          <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} />
        ) : props.hasParentFailed ? (
          <ErrorRow onRetry={props.retry} />
        ) : (
          <Text testID="parent_space_not_found" bold size={16} color={Colors.Grey}>
            Original Space Not Found
          </Text>
        )}
      </View>
    );
  }
  const location = getCityStateText(parent);
  return (
    <View testID="parent_space" style={styles.header}>
      <TileSquare
        testID="parent_space_image"
        size={96}
        radius={16}
        label="Open the original space"
        onPress={props.goToParentSpace}
      >
        <TrailerThumbnail playbackID={parent.trailerPlaybackID} />
      </TileSquare>
      <View style={styles.texts}>
        <Text
          testID="parent_space_name"
          bold
          size={24}
          lineHeight={28}
          color={Colors.Black}
          numberOfLines={2}
        >
          {parent.name}
        </Text>
        {location && (
          <Text testID="parent_space_location" size={14} lineHeight={18} color={Colors.Black}>
            {location}
          </Text>
        )}
        <View style={styles.byline}>
          <Touchable
            testID="parent_space_creator"
            hitSlop={12}
            onPress={() => props.goToCreator()}
            style={styles.creator}
          >
            <Text bold size={14} lineHeight={18} color={Colors.Purple} numberOfLines={1}>
              @{parent.creator.username}
            </Text>
          </Touchable>
          <Text testID="parent_space_time" size={14} lineHeight={18} color={Colors.Grey}>
            {` • ${getTimeDiff(parent.createdAt)} ago`}
          </Text>
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    minHeight: 145,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    marginHorizontal: 24,
    marginBottom: 24,
    paddingVertical: 24,
    borderBottomWidth: 1,
    borderBottomColor: Colors.GreyLight2,
  },
  center: { justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
  byline: { flexDirection: 'row' },
  creator: { flexShrink: 1 },
});
