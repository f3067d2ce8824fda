import { useContext } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { Colors } from './Colors';
import { DimensionsContext } from './DimensionsContext';
import { Icon } from './icons/Icon';
import { Squircle } from './Squircle';
import { Touchable } from './Touchable';

const SIZE = 48;

/** Floats at the bottom of the screen. Touches outside the button pass through. */
export function ExitButton({ onPress }: { onPress?: (event: GestureResponderEvent) => void }) {
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  return (
    <View style={styles.screen}>
      <Touchable
        label="Close"
        testID="exit_button"
        onPress={onPress}
        style={[styles.button, { bottom: safeAreaBottomInset || 24 }]}
      >
        <Squircle radius={20} style={styles.outer}>
          <Squircle allSmall style={styles.inner}>
            <Icon name="close" size={10} color={Colors.White} />
          </Squircle>
        </Squircle>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  button: { position: 'absolute', left: '50%', marginLeft: -SIZE / 2, width: SIZE, height: SIZE },
  outer: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.6)',
  },
  inner: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(9, 16, 43, 0.8)',
  },
});
