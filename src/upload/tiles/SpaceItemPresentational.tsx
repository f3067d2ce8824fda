/*
 * Draws the grid tile of a space: its trailer square, name, place and an options trigger. Two
 * facts worked out from the space, whether its trailer is pending and whether the draft can be
 * published, choose the label on the square and whether the menu offers editing. Presses on the
 * square go to the caller's `onPress`, while the trigger opens the action sheet, which draws
 * nothing for a space of another user.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { TestText } from '#/core/device/TestText';
import { isDraft, isPersonal } from '#/data/spaces/privacySettings';
import { isTrailerReadyOrNonExistent } from '#/data/spaces/spaceHelpers';
import type { SpaceBase } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { TrailerThumbnail } from '../TrailerThumbnail';
import { SpaceActionSheet } from './SpaceActionSheet';
import { TileSquare } from './TileSquare';

interface Props {
  width: number;
  space: SpaceBase;
  onPress?: () => void;
  /**
   * Just numbers the test IDs; the default gives `completed_space_1`.
   */
  index?: number;
  privacyBadge?: boolean;
}

/** The grid tile of a space. */
export const SpaceItemPresentational = memo(function SpaceItemPresentational(props: Props) {
  // Progress is not among the props, and the sheet below reads the actions context instead of the
  // one that holds the sessions, so progress updates do not redraw the tile. Reading the sessions
  // here would undo that.
  const { width, space, onPress, index = 1, privacyBadge = false } = props;
  const isTrailerPending = !isTrailerReadyOrNonExistent(space);
  // A pending trailer wins over draft status: a draft shows PROCESSING until the trailer is ready,
  // then PUBLISH, and at that point the menu drops Edit Info. Other spaces with a ready trailer
  // get no label.
  const isPublishable = isDraft(space.privacy) && !isTrailerPending;
  // Without a place name the line is left out, not drawn empty.
  const placeName = space.pointOfInterest?.name;
  return (
    <View style={{ width }}>
      <TestText testID={`completed_space_id_${index}`}>{space.id}</TestText>
      <TileSquare
        testID={`completed_space_${index}`}
        size={width}
        label={space.name ?? 'Space'}
        onPress={onPress}
        actionText={isTrailerPending ? 'PROCESSING' : isPublishable ? 'PUBLISH' : undefined}
        isInactive={isTrailerPending}
      >
        <TrailerThumbnail playbackID={space.trailerPlaybackID} />
        {privacyBadge && isPersonal(space.privacy) && (
          <View style={styles.badge}>
            <Icon name="personal" size={12} color={Colors.White} />
            <Text bold size={11} letterSpacing={1} color={Colors.White}>
              {'\u00a0 PERSONAL'}
            </Text>
          </View>
        )}
      </TileSquare>
      <Text
        bold
        size={16}
        lineHeight={20}
        color={Colors.Black}
        numberOfLines={1}
        testID={`completed_space_name_${index}`}
        style={styles.name}
      >
        {space.name}
      </Text>
      {!!placeName && (
        <Text size={12} lineHeight={16} color={Colors.Grey} numberOfLines={1}>
          {placeName}
        </Text>
      )}
      <SpaceActionSheet space={space} hideEditInfo={isPublishable}>
        {({ show }) => (
          <Touchable testID={`space_options_${index}`} hitSlop={8} onPress={show} style={styles.options}>
            <Text bold size={12} color={Colors.Purple}>
              OPTIONS
            </Text>
          </Touchable>
        )}
      </SpaceActionSheet>
    </View>
  );
});

/**
 * The badge is a child of the square, whose hidden overflow clips it to the rounded corners.
 */
const styles = StyleSheet.create({
  badge: {
    height: 38,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.45)',
  },
  name: { marginTop: 10 },
  options: { alignSelf: 'flex-start', paddingVertical: 8 },
});
