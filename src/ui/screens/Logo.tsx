import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { Text } from '#/ui/appKit/Text';
import { LOGO_PATH } from './logoPath';

interface Props {
  size: number;
  color?: string;
}

export function Logo({ size, color = 'white' }: Props) {
  return (
    <Svg width={size} height={size} viewBox="0 0 32 32" accessibilityLabel="Plenoro">
      <Path
        d={LOGO_PATH}
        fill="none"
        stroke={color}
        strokeWidth={2.4}
        strokeLinejoin="round"
        strokeLinecap="round"
      />
    </Svg>
  );
}

/** The logo mark and name. `size` is the size of the mark. */
export function FullLogo({ size, color = 'white' }: Props) {
  return (
    <View style={styles.row}>
      <Logo size={size} color={color} />
      <Text compact bold size={size * 0.8} color={color} letterSpacing={-0.5}>
        Plenoro
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', gap: 10 } });
