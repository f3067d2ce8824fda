import { memo, type ReactNode, useCallback } from 'react';
import { FlatList, type FlatListProps, StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { KzView } from './KzView';

export const GridStyles = StyleSheet.create({
  clear: { backgroundColor: 'transparent' },
  dark: { backgroundColor: Colors.darkOverlay, borderRadius: Constants.cornerRadius },
});

export interface GridProps<Item> extends Omit<FlatListProps<Item>, 'renderItem'> {
  renderItem: (cell: { item: Item }) => ReactNode;
  spacing?: number;
  stopEventPropagation?: boolean;
}

function KzGrid<Item>({
  renderItem,
  numColumns = 3,
  spacing = Constants.gridSpacing,
  scrollEnabled = false,
  stopEventPropagation = false,
  style,
  ...other
}: GridProps<Item>) {
  const cell = useCallback(
    ({ item }: { item: Item }) => (
      <KzView stopEventPropagation={stopEventPropagation} style={{ margin: spacing }}>
        {renderItem({ item })}
      </KzView>
    ),
    [renderItem, spacing, stopEventPropagation],
  );
  return (
    <FlatList
      numColumns={numColumns}
      scrollEnabled={scrollEnabled}
      contentContainerStyle={styles.content}
      {...other}
      renderItem={cell}
      style={[styles.grid, GridStyles.dark, style]}
    />
  );
}

export const Grid = memo(KzGrid) as unknown as typeof KzGrid;

const styles = StyleSheet.create({
  grid: { flexGrow: 0, marginLeft: 'auto', marginRight: 'auto' },
  content: { alignItems: 'center', justifyContent: 'space-evenly' },
});
