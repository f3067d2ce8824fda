import { ScrollView, Text } from 'react-native';

/** Every member of the kits in its states. */
export default function Gallery() {
  return (
    <ScrollView>
      <Text>Gallery</Text>
    </ScrollView>
  );
}
