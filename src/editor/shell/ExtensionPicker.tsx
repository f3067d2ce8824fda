/*
 * Draws the bar of extension names at the bottom of the view and reports presses through
 * `onSelect`; which entry is selected comes in as `focus`. The outer component folds the bar away
 * while text is typed, the background gives it colour, and the list does the scrolling. The list
 * gathers measurements from layout and scroll events and uses them for two things: bringing the
 * focused entry into view, and showing a fade at an edge beyond which more entries follow.
 */
import { useContext, useEffect, useRef, useState } from 'react';
import { Animated, type LayoutRectangle, ScrollView, StyleSheet, View } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { mouseScroll } from '#/platform/mouseScroll';
import { inertProps } from '#/ui/accessibilityProps';
import type { BidirectionalAnimation } from '#/ui/panelKit/animations';
import { Colors } from '#/ui/panelKit/Colors';
import { KzView } from '#/ui/panelKit/KzView';
import { MobileFriendlyTextInputTracker } from '#/ui/panelKit/MobileFriendlyTextInputTracker';
import type { Preset } from '#/ui/panelKit/presets';
import { TextButton } from '#/ui/panelKit/TextButton';
import { BAR_HEIGHT } from '../manager/pickerAnimation';
import { CanvasUpdatedCtx } from './CanvasUpdatedCtx';

const ENTRY_SPACING = 10;
const ENTRY_HEIGHT = 40;
/** How much of its neighbor comes into view with the focused entry. */
const PEEK = 40;
/** The list fades out where it continues beyond the edge. */
const FADE_WIDTH = 56;
const FADE_COLORS = ['rgba(32, 32, 42, 0)', Colors.darkNavyBlue] as const;
/**
 * Gradient points are fractions of the box, so these are the middles of its sides. The left fade
 * runs from `RIGHT` to `LEFT` and the right one the other way, which puts the opaque end at the
 * outer edge in both.
 */
const LEFT = { x: 0, y: 0.5 };
const RIGHT = { x: 1, y: 0.5 };

/** The entries fade in during the last part of the slide. */
const FADE_IN = { inputRange: [0, 0.7, 1], outputRange: [0, 0, 1] };

export interface ExtensionPickerProps {
  /** Names in picker order. */
  extensions: readonly string[];
  /**
   * A name that is not in the list selects nothing and leaves the scroll position alone.
   */
  focus: string;
  bottomInset: number;
  onSelect(name: string): void;
  getUIName(name: string): string;
  animation: BidirectionalAnimation;
  /** While the picker is off screen, keyboards and screen readers skip it. */
  isHidden?: boolean;
}

/** The bar that lists the loaded extensions. Hidden while the on-screen keyboard is open. */
export function ExtensionPickerPresentational(props: ExtensionPickerProps) {
  return (
    <MobileFriendlyTextInputTracker>
      {({ isTextInputOpened }) => (
        // Hidden instead of unmounted, so that the list keeps its scroll position.
        <KzView style={isTextInputOpened && styles.collapsed}>
          {!isTextInputOpened && <ExtensionPickerBackground bottomInset={props.bottomInset} />}
          <ExtensionPickerList {...props} isHidden={props.isHidden || isTextInputOpened} />
        </KzView>
      )}
    </MobileFriendlyTextInputTracker>
  );
}

/** @public */
export function ExtensionPickerBackground({ bottomInset }: Pick<ExtensionPickerProps, 'bottomInset'>) {
  // Kept outside the list so that it does not take part in the entries' fade-in. The inset is
  // added to the height, so the colour continues below the entries to the lower edge.
  return (
    <KzView
      stopEventPropagation
      pointerEvents="auto"
      style={[styles.background, { height: BAR_HEIGHT + bottomInset }]}
    />
  );
}

/** @public */
export function ExtensionPickerList({
  extensions,
  focus,
  bottomInset,
  onSelect,
  getUIName,
  animation,
  isHidden,
}: ExtensionPickerProps) {
  const list = useRef<ScrollView>(null);
  // A ref, because scroll events come often and most of them change nothing that is drawn.
  const scrollX = useRef(0);
  const { width } = useContext(CanvasUpdatedCtx);
  // Runs once, after the list has mounted and its ref is set. What `attach` returns serves as the
  // cleanup.
  useEffect(() => mouseScroll.attach(list.current?.getScrollableNode()), []);

  const [contentWidth, setContentWidth] = useState(0);
  const [continues, setContinues] = useState({ left: false, right: false });
  const updateFades = () => {
    const left = scrollX.current > 1;
    // One unit of tolerance absorbs fractional offsets at the ends. With width 300 and content
    // 500, offset 0 gives 300 < 499, so the right fade shows; at offset 200, 500 < 499 is false
    // and only the left one remains.
    const right = scrollX.current + width < contentWidth - 1;
    // Setting state only on a difference is what lets the effect below run after each render
    // without looping.
    if (left !== continues.left || right !== continues.right) setContinues({ left, right });
  };
  // Has no dependency list on purpose: a new canvas width or content width can change the fades
  // without any scroll event.
  useEffect(updateFades);

  const [layouts, setLayouts] = useState<Record<string, LayoutRectangle>>({});
  const focused = layouts[focus];
  // Scrolls only if the focused entry is cut off. With width 300 and offset 0, an entry at 400 of
  // width 80 ends at 480, so the list moves to 480 + 40 - 300 = 220. At the left end, an entry at
  // 20 would give -20, which is raised to 0. Scrolling does not run this again, so the user may
  // move the entry out of view.
  useEffect(() => {
    if (!focused) return;
    const right = focused.x + focused.width;
    if (focused.x < scrollX.current)
      list.current?.scrollTo({ x: Math.max(0, focused.x - PEEK), animated: false });
    else if (right > scrollX.current + width)
      list.current?.scrollTo({ x: right + PEEK - width, animated: false });
  }, [focused, width]);

  // Entry height and margin add up to `BAR_HEIGHT + bottomInset`, the height of the background, so
  // both have the same top edge. Halfway through the fade-in, at 0.85 of the slide, the opacity is
  // 0.5.
  const style = {
    opacity: animation.getInterpolation(FADE_IN),
    marginBottom: bottomInset + BAR_HEIGHT - ENTRY_HEIGHT,
  };
  return (
    <Animated.View aria-hidden={isHidden} {...inertProps(!!isHidden)} style={style}>
      <KzView stopEventPropagation>
        <ScrollView
          ref={list}
          horizontal
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => {
            // The offset must be stored first, since `updateFades` reads it from the ref.
            scrollX.current = nativeEvent.contentOffset.x;
            updateFades();
          }}
          onContentSizeChange={setContentWidth}
          contentContainerStyle={styles.entries}
        >
          {extensions.map((name) => (
            <View
              key={name}
              onLayout={({ nativeEvent: { layout } }) =>
                setLayouts((known) => ({ ...known, [name]: layout }))
              }
            >
              <ExtensionPickerListItem
                extensionName={name}
                uiName={getUIName(name)}
                isSelected={name === focus}
                onSelect={onSelect}
                disabled={isHidden}
              />
            </View>
          ))}
        </ScrollView>
        {continues.left && (
          <LinearGradient colors={FADE_COLORS} start={RIGHT} end={LEFT} style={[styles.fade, styles.left]} />
        )}
        {continues.right && (
          <LinearGradient colors={FADE_COLORS} start={LEFT} end={RIGHT} style={[styles.fade, styles.right]} />
        )}
      </KzView>
    </Animated.View>
  );
}

interface ItemProps extends Pick<ExtensionPickerProps, 'onSelect'> {
  extensionName: string;
  uiName: string;
  isSelected: boolean;
  disabled?: boolean;
}

/** @public */
export function ExtensionPickerListItem({
  extensionName,
  uiName,
  isSelected,
  onSelect,
  disabled,
}: ItemProps) {
  // The entry keeps no state and reports its name even if it is already selected, so closing on a
  // second press is up to the receiver of `onSelect`.
  return (
    <TextButton
      uppercase
      preset={ENTRY}
      selected={isSelected}
      disabled={disabled}
      testID={`picker_${extensionName}`}
      onPress={() => onSelect(extensionName)}
    >
      {uiName}
    </TextButton>
  );
}

/**
 * For a bar of 56, say, the top padding is 16 and leaves 24 of the entry's 40. The label's middle
 * is then at 16 + 12 = 28, half the bar.
 */
const ENTRY: Preset = {
  // The padding centers the label in the bar, which is taller than the entry.
  button: {
    height: ENTRY_HEIGHT,
    paddingHorizontal: 5,
    paddingTop: BAR_HEIGHT - ENTRY_HEIGHT,
    paddingBottom: 0,
  },
  text: { fontSize: 12, color: Colors.gray },
  textSelected: { color: Colors.white, fontWeight: 'bold' },
};

/**
 * `flexGrow` stretches the content of a short list to the full width, so that its entries can be
 * centered; a long list outgrows it and scrolls. The fades ignore touches, which keeps the entries
 * below them pressable.
 */
const styles = StyleSheet.create({
  collapsed: { height: 0, overflow: 'hidden' },
  entries: { flexGrow: 1, justifyContent: 'center', gap: ENTRY_SPACING },
  fade: { position: 'absolute', top: 0, bottom: 0, width: FADE_WIDTH, pointerEvents: 'none' },
  left: { left: 0 },
  right: { right: 0 },
  background: { position: 'absolute', bottom: 0, width: '100%', backgroundColor: Colors.darkNavyBlue },
});
