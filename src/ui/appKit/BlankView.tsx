import { View } from 'react-native';
import { Colors } from './Colors';

const STYLE = { flex: 1, backgroundColor: Colors.White };

/** Placeholder for a screen without content. */
export function BlankView() {
  return <View style={STYLE} />;
}
