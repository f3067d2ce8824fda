import { useRef, useState } from 'react';
import {
  Animated,
  PanResponder,
  type PanResponderGestureState,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { DragEndTypes } from '#/editor/placement/DragFromUIController';
import type { DragFromUIPlacer } from '#/editor/placement/DragFromUIPlacer';
import { screen } from '#/platform/screen';
import { clamp } from '#/runtime';
import { keyboardFocusProps } from '#/ui/accessibilityProps';
import { BidirectionalAnimation } from '#/ui/panelKit/animations';
import { Coachmark } from '#/ui/panelKit/Coachmark';
import { KzView } from '#/ui/panelKit/KzView';
import { STOP_PROPAGATION } from '#/ui/panelKit/stopPropagation';
import { CategoryPickerItem, CELL_WIDTH } from './CategoryPickerItem';

const ANIMATION_MS = 200;
const MIN_SWIPE = 10;

interface CategoryPickerContainerProps {
  initalSelectedCategory: string;
  categories: readonly string[];
  /** One URL per category. */
  thumbnails: readonly string[];
  selectCategory: (category: string) => void;
  togglePicker: () => void;
  hidePicker: () => void;
  /** Makes the selected cell a drag source. Null in AR. */
  placer: DragFromUIPlacer | null;
  isShowingCoachmark: boolean;
}

/** The strip of categories. It follows a swipe, and moves a newly selected category to the middle. */
export function CategoryPickerContainer(props: CategoryPickerContainerProps) {
  const { categories, thumbnails, togglePicker, hidePicker, placer } = props;
  const [selected, setSelected] = useState(props.initalSelectedCategory);
  const shiftOf = (index: number) => -CELL_WIDTH * (index + 0.5);
  /** Where the strip rests, from which a swipe moves it. */
  const restingShift = useRef(shiftOf(categories.indexOf(selected)));
  const [{ fade, shift }] = useState(() => ({
    fade: new BidirectionalAnimation({
      initialValue: 1,
      inDuration: ANIMATION_MS,
      outDuration: ANIMATION_MS,
      useNativeDriver: true,
    }),
    shift: new BidirectionalAnimation({ initialValue: restingShift.current, useNativeDriver: true }),
  }));

  const moveTo = (x: number, duration: number) => {
    const toValue = clamp(x, shiftOf(categories.length - 1), shiftOf(0));
    shift.startAnimatingTo({ toValue, duration });
    return toValue;
  };
  const settle = (x: number) => {
    restingShift.current = moveTo(x, ANIMATION_MS);
  };

  const isDraggingModel = useRef(false);
  const [{ panHandlers }] = useState(() => {
    const release = (_: unknown, { dx }: PanResponderGestureState) => settle(restingShift.current + dx);
    return PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_, { dx, dy }) => {
        const { width, height } = screen.window();
        // A steeper drag takes the model of the selected category into the scene, which is beside the strip in a wide window.
        const flatness = width > height ? 4 : 2;
        return !isDraggingModel.current && Math.abs(dx) > Math.max(MIN_SWIPE, flatness * Math.abs(dy));
      },
      onPanResponderMove: (_, { dx }) => moveTo(restingShift.current + dx, 0),
      onPanResponderRelease: release,
      onPanResponderTerminate: release,
    });
  });

  const open = (category: string) => {
    if (category !== selected) {
      hidePicker();
      props.selectCategory(category);
      settle(shiftOf(categories.indexOf(category)));
      setSelected(category);
    }
    togglePicker();
  };

  const pressProps = (category: string) => {
    if (!placer || category !== selected) return { onPress: () => open(category) };
    return placer
      .getOrCreate('CategoryPicker', {
        onDragBegin: () => {
          isDraggingModel.current = true;
          hidePicker();
          fade.startAnimatingOut();
        },
        onDragEnd: (type) => {
          isDraggingModel.current = false;
          if (type === DragEndTypes.Ignored) togglePicker();
          else fade.startAnimatingIn();
        },
      })
      .getOnPressProps();
  };

  return (
    <KzView>
      {props.isShowingCoachmark && (
        <Animated.View style={[styles.coachmark, { opacity: fade.getInterpolation() }]}>
          <Coachmark header="DRAG TO PLACE" />
        </Animated.View>
      )}
      <Animated.View
        {...STOP_PROPAGATION}
        {...panHandlers}
        style={[styles.strip, { transform: [{ translateX: shift.getInterpolation() }] }]}
      >
        {categories.map((category, index) => (
          <CategoryPickerItem
            // A button keeps the drag handlers that it was mounted with.
            key={category + selected}
            category={category}
            thumbnail={thumbnails[index] ?? ''}
            isSelected={category === selected}
            // A browser does not scroll the strip to the focus.
            {...keyboardFocusProps(() => settle(shiftOf(index)))}
            {...pressProps(category)}
          />
        ))}
      </Animated.View>
    </KzView>
  );
}

const styles = StyleSheet.create({
  coachmark: { flexDirection: 'row', pointerEvents: 'none' },
  strip: {
    flexDirection: 'row',
    alignSelf: 'flex-start',
    left: '50%',
    // A swipe may start between the buttons, or just above or below them.
    paddingTop: 16,
    paddingBottom: 8,
    ...({ touchAction: 'none' } as ViewStyle),
  },
});
