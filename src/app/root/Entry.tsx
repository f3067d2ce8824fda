import { Text, View } from 'react-native';

export function Entry() {
  return (
    <View>
      <Text>Plenoro</Text>
    </View>
  );
}
