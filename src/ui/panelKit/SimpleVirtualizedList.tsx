import type { Ref } from 'react';
import { StyleSheet, VirtualizedList, type VirtualizedListProps } from 'react-native';

export interface SimpleVirtualizedListProps<Item> extends VirtualizedListProps<Item> {
  /** Receives the underlying list ref, for scrolling. */
  setRef?: Ref<VirtualizedList<Item>>;
}

export function SimpleVirtualizedList<Item>({
  setRef,
  contentContainerStyle,
  initialNumToRender = 0,
  ...other
}: SimpleVirtualizedListProps<Item>) {
  return (
    <VirtualizedList
      {...other}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      initialNumToRender={initialNumToRender}
      ref={setRef}
    />
  );
}

const styles = StyleSheet.create({
  // A list with zero content length never computes its render window, and the first batch here is empty.
  content: { minWidth: 1, minHeight: 1 },
});
