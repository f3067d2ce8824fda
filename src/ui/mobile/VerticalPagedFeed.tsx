import { useCallback, useEffect, useRef } from 'react';
import {
  type CellRendererProps,
  FlatList,
  type FlatListProps,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  View,
} from 'react-native';
import { snapping } from '#/platform/snapping';

export interface VerticalPagedFeedProps<Item> extends FlatListProps<Item> {
  data: ArrayLike<Item>;
  selectedIndex: number;
  setSelectedIndex: (index: number) => void;
  /** Every item is as high as the feed. */
  itemHeight: number;
  /** Receives the underlying list ref. */
  setRef?: (list: FlatList<Item> | null) => void;
}

const SETTLE_MS = 3000;

function Cell<Item>({ children, style, onLayout, onFocusCapture }: CellRendererProps<Item>) {
  return (
    <View style={[style, snapping.cellStyle]} onLayout={onLayout} {...{ onFocusCapture }}>
      {children}
    </View>
  );
}

/** Shows one item at a time and reports the current index. */
export function VerticalPagedFeed<Item>({
  selectedIndex,
  setSelectedIndex,
  itemHeight,
  setRef,
  style,
  ...other
}: VerticalPagedFeedProps<Item>) {
  const list = useRef<FlatList<Item>>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Set when the index change came from a user scroll, so the list is already in position. */
  const isOwnChange = useRef(false);
  const count = other.data.length;
  const current = useRef({ selectedIndex, count });
  current.current = { selectedIndex, count };

  const scrollTo = useCallback((animated: boolean) => {
    const { selectedIndex: index, count: length } = current.current;
    if (index >= 0 && index < length) list.current?.scrollToIndex({ index, animated });
  }, []);

  const select = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const index = Math.round(nativeEvent.contentOffset.y / itemHeight);
    if (index === current.current.selectedIndex || index < 0 || index >= count) return;
    isOwnChange.current = true;
    setSelectedIndex(index);
  };

  const shown = useRef(selectedIndex);
  useEffect(() => {
    if (shown.current === selectedIndex) return;
    shown.current = selectedIndex;
    if (!isOwnChange.current) scrollTo(true);
    isOwnChange.current = false;
  }, [selectedIndex, scrollTo]);

  useEffect(() => {
    if (!list.current) throw new Error('No list!');
    return () => clearTimeout(timer.current);
  }, []);
  useEffect(() => snapping.followMouse?.(list.current?.getScrollableNode(), itemHeight), [itemHeight]);

  const hold = useCallback(
    (node: FlatList<Item> | null) => {
      list.current = node;
      setRef?.(node);
    },
    [setRef],
  );
  return (
    <FlatList
      initialNumToRender={1}
      getItemLayout={(_, index) => ({ length: itemHeight, offset: itemHeight * index, index })}
      scrollEventThrottle={16}
      {...other}
      {...snapping.list(itemHeight)}
      CellRendererComponent={Cell}
      initialScrollIndex={selectedIndex}
      style={[snapping.listStyle, style]}
      ref={hold}
      onScroll={(event) => {
        select(event);
        clearTimeout(timer.current);
        timer.current = setTimeout(() => scrollTo(false), SETTLE_MS);
      }}
      onMomentumScrollEnd={select}
    />
  );
}
