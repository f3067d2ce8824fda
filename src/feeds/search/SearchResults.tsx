import { type ReactElement, type Ref, useContext } from 'react';
import { type FlatList, StyleSheet } from 'react-native';
import type { SearchResult } from '#/data/lists/searches';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { EmptyRow, ErrorRow, ListFooter } from '#/ui/listRows';
import { ResumedList } from '#/ui/ResumedList';
import { LargeSpinner } from '../sheetParts';

interface Props<Item> {
  result: Pick<
    SearchResult<Item>,
    'dataList' | 'loading' | 'error' | 'pageError' | 'fetchMore' | 'refetch'
  > & {
    fetching: boolean;
  };
  renderRow: (item: Item) => ReactElement;
  /** Changes with the tab and the text that the rows were found for. */
  name: string;
  isSuggested: boolean;
  listRef: Ref<FlatList>;
}

/** The body of a search tab. Cached rows show while they are refreshed. */
export function SearchResults<Item extends { id: string }>({
  result,
  renderRow,
  name,
  isSuggested,
  listRef,
}: Props<Item>) {
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  const { dataList, loading, fetching, pageError, fetchMore } = result;
  if (dataList.length === 0) {
    if (loading) return <LargeSpinner style={styles.spinner} />;
    if (result.error) return <ErrorRow onRetry={result.refetch} />;
    return <EmptyRow text="No search results found" />;
  }
  return (
    <ResumedList
      // Cached results arrive without a spinner in between, and must still start at the top.
      key={name}
      name={name}
      ref={listRef}
      testID="search_results"
      data={dataList}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => renderRow(item)}
      keyboardShouldPersistTaps="always"
      onEndReachedThreshold={0.3}
      fetchMore={loading || fetching || pageError ? undefined : fetchMore}
      contentContainerStyle={{ paddingTop: 12, paddingBottom: safeAreaBottomInset + 72 }}
      ListHeaderComponent={
        isSuggested ? (
          <Text bold size={18} lineHeight={24} color={Colors.Black} style={styles.heading}>
            Suggested
          </Text>
        ) : null
      }
      ListFooterComponent={<ListFooter loading={fetching} error={pageError} onRetry={fetchMore} />}
    />
  );
}

const styles = StyleSheet.create({
  spinner: { marginTop: 130, padding: 0 },
  heading: { marginHorizontal: 24, marginVertical: 8 },
});
