import {
  Children,
  cloneElement,
  isValidElement,
  memo,
  type ReactElement,
  type ReactNode,
  useEffect,
  useInsertionEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import {
  Animated,
  type GestureResponderEvent,
  PanResponder,
  type StyleProp,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native';
import { isAssistiveClick } from '../panelKit/isAssistiveClick';
import { Drawer, type DrawerProps } from './Drawer';

export interface DraggableDrawerProps extends DrawerProps {
  /** Height of the drag handle at the top. */
  draggableHeaderHeight?: number;
  styles?: StyleProp<ViewStyle>;
  /** Each child receives `expandedPct`. */
  children?: ReactNode;
}

/** Props injected into each child of a drawer. */
export interface DrawerChildProps {
  expanded?: boolean;
  /** 1 when expanded, 0 when collapsed. For styles that track the drag. */
  expandedPct?: Animated.AnimatedInterpolation<number>;
}

/** A drawer that slides vertically between two states or several snap positions, driven by taps, drags and props. */
export const DraggableDrawer = memo(function DraggableDrawer(props: DraggableDrawerProps) {
  const { expanded, expandedState, toggleOnTap = true, disableDrag, draggableHeaderHeight, children } = props;
  const [drawer] = useState(() => new Drawer(props));
  useInsertionEffect(() => {
    drawer.props = props;
  });
  const {
    topPositions = [],
    topExpanded = topPositions.at(-1) ?? 0,
    topCollapsed = topPositions[0] ?? 0,
  } = props;
  const expandedPct = useMemo(
    () => drawer.offset.interpolate({ inputRange: [topExpanded, topCollapsed], outputRange: [1, 0] }),
    [drawer, topExpanded, topCollapsed],
  );
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => drawer.grab(),
      onPanResponderMove: (_, gesture) => drawer.drag(gesture),
      onPanResponderRelease: (_, gesture) => drawer.release(gesture),
      onPanResponderTerminate: () => drawer.snapBack(),
    }),
  );

  const previousProps = useRef({ expanded, expandedState });
  useEffect(() => {
    const previous = previousProps.current;
    previousProps.current = { expanded, expandedState };
    if (expandedState !== undefined && expandedState !== previous.expandedState) drawer.step(expandedState);
    else if (expanded !== previous.expanded) drawer.toggle(previous.expanded);
  }, [drawer, expanded, expandedState]);

  const previousCollapsed = useRef(props.topCollapsed);
  useLayoutEffect(() => {
    drawer.followCollapsedPosition(previousCollapsed.current);
    previousCollapsed.current = props.topCollapsed;
  }, [drawer, props.topCollapsed]);

  useEffect(() => () => drawer.offset.stopAnimation(), [drawer]);

  const click = (event: GestureResponderEvent) => {
    if (isAssistiveClick(event)) drawer.tap();
  };
  return (
    <Animated.View style={[styles.drawer, props.styles, { transform: [{ translateY: drawer.offset }] }]}>
      {Children.map(children, (child) =>
        isValidElement(child)
          ? cloneElement(child as ReactElement<DrawerChildProps>, { expanded, expandedPct })
          : child,
      )}
      {(!disableDrag || toggleOnTap) && (
        <View
          role="button"
          aria-label={expanded ? 'Collapse' : 'Expand'}
          accessible
          {...({ onClick: click } as ViewProps)}
          style={[styles.handle, { height: draggableHeaderHeight }]}
          {...panHandlers}
        />
      )}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  drawer: { flex: 1 },
  handle: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    backgroundColor: 'transparent',
    cursor: 'pointer',
    userSelect: 'none',
    // On web, dragging would otherwise scroll the page.
    ...({ touchAction: 'none' } as ViewStyle),
  },
});
