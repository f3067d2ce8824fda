import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { DiagonalGradient } from '#/ui/appKit/DiagonalGradient';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { GREY_TEXT } from './StepScreen';

interface Props {
  text: string;
  /** Replaces the text while checked. */
  checkedText: string;
  isChecked: boolean;
  onChange: (isChecked: boolean) => void;
  testID: string;
}

export function Checkbox({ text, checkedText, isChecked, onChange, testID }: Props) {
  return (
    <Touchable
      testID={testID}
      label={text}
      state={{ checked: isChecked }}
      onPress={() => onChange(!isChecked)}
      style={styles.row}
    >
      <View style={[styles.box, isChecked && styles.checked]}>
        {isChecked && <DiagonalGradient />}
        {isChecked && <View style={styles.tick} />}
      </View>
      <Text size={14} lineHeight={19} color={isChecked ? Colors.Black : GREY_TEXT} style={styles.text}>
        {isChecked ? checkedText : text}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 12 },
  text: { flex: 1 },
  box: {
    width: 24,
    height: 24,
    borderRadius: 7,
    borderWidth: 2,
    borderColor: Colors.GreyMedium,
    overflow: 'hidden',
    alignItems: 'center',
  },
  checked: { borderWidth: 0 },
  tick: {
    width: 7,
    height: 13,
    marginTop: 4,
    borderRightWidth: 2.5,
    borderBottomWidth: 2.5,
    borderColor: Colors.White,
    transform: [{ rotate: '42deg' }],
  },
});
