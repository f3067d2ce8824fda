import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View, type VirtualizedList, type VirtualizedListProps } from 'react-native';
import { useLatest } from '#/platform/hooks/useLatest';
import { SimpleVirtualizedList } from '../panelKit/SimpleVirtualizedList';

export interface PagerItem<Data> {
  index: number;
  data: Data;
}

interface PagerProps<Data>
  extends Omit<Partial<VirtualizedListProps<PagerItem<Data>>>, 'data' | 'renderItem' | 'onEndReached'> {
  data: readonly Data[];
  /** Called with the index of the newly visible page. */
  onIndexChange?: (index: number) => void;
  setRef?: (list: VirtualizedList<PagerItem<Data>> | null) => void;
  onConstruct?: (props: this) => void;
  onMount?: (props: this) => void;
  onUpdate?: (props: this) => void;
  onWillUnmount?: (props: this) => void;
}

interface ParentListProps<Data> extends PagerProps<Data> {
  onEndReached?: () => void;
}

interface ChildListProps<Data, ParentData> extends PagerProps<Data> {
  renderItem: (items: { childItem: PagerItem<Data>; parentItem: PagerItem<ParentData> }) => ReactNode;
}

/** @public */
export const defaultListProps = {
  initialScrollIndex: 0,
  showsHorizontalScrollIndicator: false,
  showsVerticalScrollIndicator: false,
  snapToAlignment: 'start',
  scrollEventThrottle: 500,
  decelerationRate: 'fast',
  overScrollMode: 'always',
  removeClippedSubviews: false,
  keyExtractor: ({ index }: PagerItem<unknown>) => String(index),
  getItemCount: (data: readonly unknown[]) => data.length,
  getItem: <Data,>(data: readonly Data[], index: number) => ({ index, data: data[index] as Data }),
} as const;

type Scroll = NonNullable<VirtualizedListProps<unknown>['onScroll']>;

/** Reports page index changes of a list to its parent. */
function usePageIndex(
  pageSize: number,
  axis: 'x' | 'y',
  props: {
    initialScrollIndex?: number | null;
    onScroll?: Scroll | null;
    onIndexChange?: (index: number) => void;
  },
) {
  const index = useRef(props.initialScrollIndex ?? 0);
  const setPage = (page: number) => {
    if (page === index.current) return;
    index.current = page;
    props.onIndexChange?.(page);
  };
  const handleScroll: Scroll = (event) => {
    props.onScroll?.(event);
    setPage(Math.round(event.nativeEvent.contentOffset[axis] / pageSize));
  };
  return {
    arrive: setPage,
    handlers: { onScroll: handleScroll, onScrollEndDrag: handleScroll, onMomentumScrollEnd: handleScroll },
  };
}

export interface TwoDimensionalListProps<ParentData, ChildData> {
  /** Page height. */
  height: number;
  width: number;
  parentListProps: ParentListProps<ParentData>;
  /** Every row has the same pages. */
  childListProps: ChildListProps<ChildData, ParentData>;
}

/** A vertical pager whose rows are horizontal pagers. */
export function TwoDimensionalList<ParentData, ChildData>({
  height,
  width,
  parentListProps,
  childListProps,
}: TwoDimensionalListProps<ParentData, ChildData>) {
  const parent = { ...defaultListProps, ...parentListProps };
  const { renderItem, ...child } = { ...defaultListProps, ...childListProps };
  const parentIndex = usePageIndex(height, 'y', parent);
  const childIndex = usePageIndex(width, 'x', child);

  const latest = useLatest<{
    parent: ParentListProps<ParentData>;
    child: ChildListProps<ChildData, ParentData>;
  }>({ parent, child: { ...child, renderItem } });
  const notify = (phase: 'onConstruct' | 'onMount' | 'onUpdate' | 'onWillUnmount') => {
    const { parent: outer, child: inner } = latest.current;
    outer[phase]?.(outer);
    inner[phase]?.(inner);
  };
  useState(() => notify('onConstruct'));
  const isMounted = useRef(false);
  useEffect(() => {
    notify(isMounted.current ? 'onUpdate' : 'onMount');
    isMounted.current = true;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs on unmount only
  useEffect(() => () => notify('onWillUnmount'), []);

  return (
    <SimpleVirtualizedList<PagerItem<ParentData>>
      {...parent}
      {...parentIndex.handlers}
      pagingEnabled
      snapToInterval={height}
      getItemLayout={(_, index) => ({ length: height, offset: height * index, index })}
      onEndReached={() => {
        parentIndex.arrive(parent.data.length - 1);
        parent.onEndReached?.();
      }}
      renderItem={({ item: parentItem }) => (
        <View style={{ height }}>
          <SimpleVirtualizedList<PagerItem<ChildData>>
            {...child}
            {...childIndex.handlers}
            horizontal
            pagingEnabled
            snapToInterval={width}
            getItemLayout={(_, index) => ({ length: width, offset: width * index, index })}
            contentContainerStyle={{ height }}
            renderItem={({ item: childItem }) => <>{renderItem({ childItem, parentItem })}</>}
          />
        </View>
      )}
    />
  );
}
