import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

/** The tile that starts a new capture. */
export function CreateSpaceTile({ width, onPress }: { width: number; onPress(): void }) {
  return (
    <Touchable testID="create_space_tile" onPress={onPress} style={{ width }}>
      <View style={[styles.square, { height: width }]}>
        <Icon name="add-new" size={25} color={Colors.BrightPurple} />
      </View>
      <Text bold size={12} lineHeight={20} letterSpacing={1} color={Colors.Purple} numberOfLines={1}>
        CREATE NEW
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  square: {
    marginBottom: 10,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderRadius: 32,
    borderColor: Colors.GreyMediumLight,
  },
});
