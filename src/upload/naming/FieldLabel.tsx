import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { Text } from '#/ui/appKit/Text';

/** The label of a step's field, with a skip button when `onSkip` is given. */
export function FieldLabel({ label, onSkip }: { label: string; onSkip?: () => void }) {
  return (
    <View style={styles.row}>
      <Text compact bold size={18} lineHeight={24} color={Colors.Black}>
        {label}
      </Text>
      {onSkip && (
        <OutlineButton
          testID="skip_button"
          onPress={() => onSkip()}
          fontSize={10}
          letterSpacing={1}
          lineHeight={14}
          paddingHorizontal={16}
          paddingVertical={9}
        >
          SKIP FOR NOW
        </OutlineButton>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
