import { memo, type ReactNode, type Ref, useCallback, useEffect, useRef } from 'react';
import {
  FlatList,
  type FlatListProps,
  type ListRenderItem,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { mouseScroll } from '#/platform/mouseScroll';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { KzView } from './KzView';
import { Spacer } from './Spacer';

export const ListStyles = StyleSheet.create({
  clear: { backgroundColor: 'transparent' },
  dark: { backgroundColor: Colors.darkOverlay, borderRadius: Constants.cornerRadius },
  white: { backgroundColor: Colors.white, borderRadius: Constants.cornerRadius },
});

export interface ListProps<Item> extends Omit<FlatListProps<Item>, 'data' | 'renderItem' | 'style'> {
  /** If both are set, the list renders `data`; otherwise it renders its children. */
  data?: FlatListProps<Item>['data'];
  renderItem?: ListRenderItem<Item> | null;
  /** Gap between items. Not applied to children. */
  spacing?: number;
  stopEventPropagation?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

function KzList<Item>({
  data,
  renderItem,
  horizontal = false,
  scrollEnabled = true,
  spacing = Constants.listSpacing,
  stopEventPropagation = false,
  showsHorizontalScrollIndicator = false,
  showsVerticalScrollIndicator = false,
  decelerationRate = 'normal',
  style,
  children,
  ...other
}: ListProps<Item>) {
  const row = useRef<{ getScrollableNode(): unknown }>(null);
  const scrollsWithMouse = horizontal && scrollEnabled;
  useEffect(
    () => (scrollsWithMouse ? mouseScroll.attach(row.current?.getScrollableNode()) : undefined),
    [scrollsWithMouse],
  );
  const separator = useCallback(() => <Spacer size={spacing} stopEventPropagation />, [spacing]);
  const scrolling = {
    horizontal,
    scrollEnabled,
    showsHorizontalScrollIndicator,
    showsVerticalScrollIndicator,
  };
  if (!data || !renderItem) {
    return (
      <KzView
        stopEventPropagation={stopEventPropagation}
        style={[styles.fill, horizontal ? styles.row : styles.column]}
      >
        <ScrollView
          ref={row as Ref<ScrollView>}
          {...scrolling}
          contentContainerStyle={[styles.children, style, horizontal && styles.row]}
        >
          {children}
        </ScrollView>
      </KzView>
    );
  }
  return (
    <KzView stopEventPropagation={stopEventPropagation} style={!scrollEnabled && styles.centerHorizontally}>
      <FlatList
        ref={row as Ref<FlatList<Item>>}
        {...scrolling}
        data={data}
        renderItem={renderItem}
        decelerationRate={decelerationRate}
        ItemSeparatorComponent={separator}
        contentContainerStyle={styles.items}
        {...other}
        style={[
          ListStyles.clear,
          style,
          !horizontal && styles.centerHorizontally,
          !scrollEnabled && styles.center,
        ]}
      />
    </KzView>
  );
}

export const List = memo(KzList) as unknown as typeof KzList;

const styles = StyleSheet.create({
  fill: { flex: 1, flexGrow: 1 },
  row: { flexDirection: 'row' },
  column: { flexDirection: 'column' },
  children: { flexGrow: 0, alignItems: 'center', justifyContent: 'center' },
  items: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  centerHorizontally: { marginLeft: 'auto', marginRight: 'auto' },
  center: { margin: 'auto' },
});
