import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Colors } from './appKit/Colors';
import { OutlineButton } from './appKit/OutlineButton';
import { Text } from './appKit/Text';

interface RowProps {
  /** The list has a dark background. */
  dark?: boolean;
  testID?: string;
}

function Message({ text }: { text: string }) {
  return (
    <Text size={14} lineHeight={20} color={Colors.Grey} textAlign="center">
      {text}
    </Text>
  );
}

function LoadingRow({ dark, testID = 'list_loading' }: RowProps) {
  return (
    <View testID={testID} style={styles.row}>
      <ActivityIndicator aria-label="Loading" color={dark ? Colors.White : Colors.Purple} />
    </View>
  );
}

export function EmptyRow({ text, testID = 'list_empty' }: RowProps & { text: string }) {
  return (
    <View testID={testID} style={[styles.row, styles.empty]}>
      <Message text={text} />
    </View>
  );
}

export function ErrorRow({
  text = 'Something went wrong. Check your connection and try again.',
  onRetry,
  dark,
  testID = 'list_error',
}: RowProps & { text?: string; onRetry(): unknown }) {
  return (
    <View testID={testID} role="alert" style={styles.row}>
      {!!text && <Message text={text} />}
      <OutlineButton
        testID={`${testID}_retry`}
        onPress={() => onRetry()}
        color={dark ? Colors.White : Colors.Purple}
        fontSize={11}
        letterSpacing={2}
        lineHeight={16}
        paddingHorizontal={20}
        paddingVertical={8}
      >
        RETRY
      </OutlineButton>
    </View>
  );
}

/** Marks the end of a list, with a dot unless `text` is set. */
function EndRow({ text, testID = 'list_end' }: RowProps & { text?: string }) {
  return (
    <View testID={testID} style={styles.row}>
      {text ? <Message text={text} /> : <View style={styles.dot} />}
    </View>
  );
}

interface FooterProps extends Pick<RowProps, 'dark'> {
  loading?: boolean;
  error?: unknown;
  onRetry(): unknown;
  isEmpty?: boolean;
  emptyText?: string;
  /** The last page is loaded. */
  isEnd?: boolean;
}

/** The row that shows the state of a list, for its `ListFooterComponent`. */
export function ListFooter({ loading, error, onRetry, isEmpty, emptyText, isEnd, dark }: FooterProps) {
  if (loading) return <LoadingRow dark={dark} />;
  if (error) return <ErrorRow dark={dark} onRetry={onRetry} />;
  if (isEmpty) return emptyText ? <EmptyRow text={emptyText} /> : null;
  return isEnd ? <EndRow /> : null;
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  empty: { paddingVertical: 48 },
  dot: { width: 4, height: 4, borderRadius: 2, backgroundColor: Colors.GreyMedium },
});
