/*
 * Draws the grid tile of a capture: a map picture in a pressable square, with an optional delete
 * cross and the name below. The props alone decide which parts appear; `TileSquare` handles the
 * press and the action label.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { MapboxSnapshotImage, snapshotOf } from '#/feeds/map/MapboxSnapshotImage';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { TileSquare } from './TileSquare';

interface IncompleteSpace {
  name?: string | null;
  coordinates?: { latitude?: number; longitude?: number } | null;
}

interface Props {
  width: number;
  incompleteSpace: IncompleteSpace;
  onPress?: () => void;
  /**
   * Leaving this out removes the cross. It is called without the press event.
   */
  del?: () => void;
  ctaText?: string;
  isInactive?: boolean;
  testID?: string;
}

/** The grid tile of a capture that is still on the device or being processed. */
export const IncompleteSpaceItemPresentational = memo(function IncompleteSpaceItemPresentational(
  props: Props,
) {
  // The cross derives its test ID from this one: the default gives `incomplete_space_delete`.
  const { width, onPress, del, ctaText, isInactive, testID = 'incomplete_space' } = props;
  // An empty name counts as none: the label becomes 'Unnamed capture' and no text is drawn under
  // the square.
  const { name, coordinates } = props.incompleteSpace;
  return (
    <View style={{ width }}>
      <TileSquare
        testID={testID}
        size={width}
        label={name || 'Unnamed capture'}
        onPress={onPress}
        actionText={ctaText}
        isInactive={isInactive}
      >
        <MapboxSnapshotImage {...snapshotOf(coordinates)} width={width} height={width} />
      </TileSquare>
      {del && (
        <Touchable testID={`${testID}_delete`} label="Delete" onPress={() => del()} style={styles.delete}>
          <View style={styles.cross}>
            <Icon name="close" size={10} color={Colors.White} />
          </View>
        </Touchable>
      )}
      {!!name && (
        <Text bold size={18} lineHeight={22} color={Colors.Black} numberOfLines={1} style={styles.name}>
          {name}
        </Text>
      )}
    </View>
  );
});

/**
 * The touch area is 44 by 44, while the cross measures 10 + 2 * 7 = 24, which a radius of 12 turns
 * into a circle. Rendered after the square and placed absolutely, it lies over the top right
 * corner and takes the presses there.
 */
const styles = StyleSheet.create({
  delete: {
    position: 'absolute',
    top: 2,
    right: 2,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  cross: { padding: 7, borderRadius: 12, backgroundColor: 'rgba(9, 16, 43, 0.5)' },
  name: { marginTop: 10 },
});
