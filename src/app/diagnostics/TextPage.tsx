import { useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';

interface Props {
  text: string;
  /** Scrolls to the end. */
  atEnd?: boolean;
}

/** Scrollable, selectable text. */
export function TextPage({ text, atEnd = false }: Props) {
  const view = useRef<ScrollView>(null);
  return (
    <ScrollView
      ref={view}
      contentContainerStyle={styles.content}
      onContentSizeChange={() => atEnd && view.current?.scrollToEnd({ animated: true })}
    >
      <Text selectable size={13} lineHeight={18} color={Colors.White}>
        {text}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { padding: 16 } });
