import { memo, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SpaceMin } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { TrailerThumbnail } from '../TrailerThumbnail';
import { TileSquare } from '../tiles/TileSquare';

interface Props {
  index: number;
  space: SpaceMin;
  onPress(spaceID: string): void;
}

export const RemixSpaceTile = memo(function RemixSpaceTile({ index, space, onPress }: Props) {
  const width = useContext(DimensionsContext).width / 2 - 36;
  const { id, name, creator, exploreCount } = space;
  const detail = { size: 12, lineHeight: 17, numberOfLines: 1, color: Colors.Grey };
  return (
    <View style={{ width }}>
      <TileSquare
        testID={`remix_space_${index}`}
        size={width}
        label={name ?? 'Remix'}
        onPress={() => onPress(id)}
      >
        <TrailerThumbnail playbackID={space.trailerPlaybackID} />
      </TileSquare>
      <Text
        testID={`remix_space_name_${index}`}
        bold
        size={16}
        lineHeight={20}
        color={Colors.Black}
        numberOfLines={1}
        style={styles.name}
      >
        {name}
      </Text>
      <Text testID={`remix_space_user_${index}`} {...detail}>
        @{creator.username}
      </Text>
      <Text testID={`remix_space_explore_count_${index}`} {...detail}>
        {`${exploreCount} explore${exploreCount === 1 ? '' : 's'}`}
      </Text>
    </View>
  );
});

const styles = StyleSheet.create({ name: { marginTop: 10 } });
