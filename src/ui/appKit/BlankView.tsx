import { View } from 'react-native';
import { Colors } from './Colors';

const STYLE = { flex: 1, backgroundColor: Colors.White };

/** Stands in the place of a screen's content while there is none. */
export function BlankView() {
  return <View style={STYLE} />;
}
