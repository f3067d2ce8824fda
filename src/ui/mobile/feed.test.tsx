import { act, fireEvent, render } from '@testing-library/react';
import { FlatList, View } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { getPostThumbnailStyleWithHeight, getPostThumbnailStyleWithWidth } from './frameStyles';
import { VerticalPagedFeed } from './VerticalPagedFeed';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test('a feed selects and snaps to the item scrolled to, and follows the controlled index', () => {
  const scrollToIndex = vi.spyOn(FlatList.prototype, 'scrollToIndex').mockImplementation(() => {});
  const select = vi.fn();
  const feed = (selectedIndex: number) => (
    <VerticalPagedFeed
      data={Array.from({ length: 10 }, (_, index) => index)}
      keyExtractor={String}
      renderItem={() => <View />}
      itemHeight={800}
      selectedIndex={selectedIndex}
      setSelectedIndex={select}
      testID="feed"
    />
  );
  const { getByTestId, rerender } = render(feed(0));
  const scrollTo = (offset: number) => {
    const list = getByTestId('feed');
    Object.defineProperty(list, 'scrollTop', { value: offset, configurable: true });
    fireEvent.scroll(list);
    act(() => vi.advanceTimersByTime(200));
  };
  scrollTo(2350);
  expect(select).toHaveBeenCalledWith(3);
  rerender(feed(3));
  expect(scrollToIndex).not.toHaveBeenCalled();
  act(() => vi.advanceTimersByTime(3000));
  expect(scrollToIndex.mock.calls).toEqual([[{ index: 3, animated: false }]]);

  select.mockClear();
  scrollTo(9000);
  expect(select).not.toHaveBeenCalled();

  scrollTo(2400);
  rerender(feed(4));
  expect(scrollToIndex).toHaveBeenLastCalledWith({ index: 4, animated: true });
  // While scrolling there, item 3 is not reselected unless the user scrolls back.
  scrollTo(2600);
  expect(select).not.toHaveBeenCalled();
  scrollTo(2400);
  expect(select).toHaveBeenCalledWith(3);
});

test('a feed that is resized during a wheel gesture still snaps', () => {
  const feed = (itemHeight: number) => (
    <VerticalPagedFeed
      data={[0, 1]}
      keyExtractor={String}
      renderItem={() => <View />}
      itemHeight={itemHeight}
      selectedIndex={0}
      setSelectedIndex={() => {}}
      testID="feed"
    />
  );
  const { getByTestId, rerender } = render(feed(800));
  const list = getByTestId('feed');
  const { scrollSnapType } = list.style;
  fireEvent.wheel(list, { deltaY: 100 });
  expect(list.style.scrollSnapType).toBe('none');
  rerender(feed(400));
  expect(list.style.scrollSnapType).toBe(scrollSnapType);
});

test('a feed that is resized while it slides starts anew at the selected item, and otherwise stays', () => {
  vi.spyOn(FlatList.prototype, 'scrollToIndex').mockImplementation(() => {});
  const select = vi.fn();
  const feed = (itemHeight: number) => (
    <VerticalPagedFeed
      data={[0, 1, 2]}
      keyExtractor={String}
      renderItem={() => <View />}
      itemHeight={itemHeight}
      selectedIndex={1}
      setSelectedIndex={select}
      testID="feed"
    />
  );
  const { getByTestId, rerender } = render(feed(800));
  const list = getByTestId('feed');
  rerender(feed(400));
  expect(getByTestId('feed')).toBe(list);
  Object.defineProperty(list, 'scrollTop', { value: 300, configurable: true });
  fireEvent.scroll(list);
  // The browser has hidden its address bar.
  rerender(feed(456));
  expect(getByTestId('feed')).toBe(list);
  rerender(feed(800));
  expect(getByTestId('feed')).not.toBe(list);
  // The end of the slide is reported for the old list, whose offset is lost.
  Object.defineProperty(list, 'scrollTop', { value: 0 });
  select.mockClear();
  act(() => vi.advanceTimersByTime(200));
  expect(select).not.toHaveBeenCalled();
});

test('a frame centres its content, is sized by one side and is cached', () => {
  const frame = { type: 'WOODEN', preview: '', aspectRatio: 1.65, contentWidth: 0.9, borderRadius: 0.1 };
  const styles = getPostThumbnailStyleWithWidth(200, frame);
  expect(styles.wrapper).toEqual({ width: 200, height: 330 });
  expect(styles.thumbnail.width).toBeCloseTo(180);
  expect(styles.thumbnail.height).toBeCloseTo(297);
  expect(styles.thumbnail.marginTop).toBeCloseTo(16.5);
  expect(styles.thumbnail.marginLeft).toBeCloseTo(10);
  expect(styles.thumbnail.borderRadius).toBeCloseTo(18);
  expect(getPostThumbnailStyleWithWidth(200, frame)).toBe(styles);
  expect(getPostThumbnailStyleWithHeight(331, frame).wrapper).toEqual({ width: 200, height: 331 });
});
