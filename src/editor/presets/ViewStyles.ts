import { StyleSheet } from 'react-native';

/** `extension` is the outermost style of a panel: it keeps the panel just above the picker. */
export const ViewStyles = StyleSheet.create({
  extension: { position: 'absolute', bottom: 0, width: '100%' },
});
