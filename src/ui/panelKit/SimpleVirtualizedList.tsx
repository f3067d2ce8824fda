import type { Ref } from 'react';
import { StyleSheet, VirtualizedList, type VirtualizedListProps } from 'react-native';

export interface SimpleVirtualizedListProps<Item> extends VirtualizedListProps<Item> {
  /** Gets the list itself, which can be scrolled. */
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
  // A list whose content has no length never looks for what to draw, and here the first batch is empty.
  content: { minWidth: 1, minHeight: 1 },
});
