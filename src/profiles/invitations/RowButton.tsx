import { StyleSheet } from 'react-native';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';

/** The small button at the end of an invitation row. */
export function RowButton(props: { text: string; testID: string; onPress(): void }) {
  return <PrimaryButton {...props} style={styles} />;
}

const styles = StyleSheet.create({ button: { width: 81, height: 36, borderRadius: 18 } });
