import type { Ref } from 'react';
import { VirtualizedList, type VirtualizedListProps } from 'react-native';

export interface SimpleVirtualizedListProps<Item> extends VirtualizedListProps<Item> {
  /** Gets the list itself, which can be scrolled. */
  setRef?: Ref<VirtualizedList<Item>>;
}

export function SimpleVirtualizedList<Item>({ setRef, ...other }: SimpleVirtualizedListProps<Item>) {
  return <VirtualizedList {...other} initialNumToRender={0} ref={setRef} />;
}
