/*
 * Provides the shade, sliding panel, header, buttons and toast from which sheets are built.
 * `isOpen` drives the panel: opening mounts fresh content and slides it up, closing freezes what
 * was shown, and the content is unmounted only after the slide down has finished. The toast goes
 * through a similar cycle on a timer and tells its owner when it is out of sight. Shade, panel and
 * toast move on the same easing curve. The owner holds the open state; the parts here only ask for
 * a change through callbacks.
 */
import { Fragment, type ReactNode, useState } from 'react';
import { ActivityIndicator, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useBackButton } from '#/app/navigation/useBackButton';
import { MovingView } from '#/platform/motion';
import { inertProps } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { DialogView } from '#/ui/DialogView';
import { ToastTimer } from '#/ui/ToastTimer';
import { useAnnouncement } from '#/ui/useAnnouncement';
import { useHeldValue } from '#/ui/useHeldValue';

// The parts that the share sheet, the comments drawer and the rating sheet have in common.

export const SHEET_EASING = Easing.bezier(0.4, 0, 0.2, 1);

interface ButtonProps {
  /**
   * Called without arguments: the buttons wrap it in an arrow function, so the press event never
   * reaches a handler that has optional parameters.
   */
  onPress: () => void;
  testID?: string;
}

/** Covers its parent and swallows all touches. */
export const TouchBlocker = () => (
  <View style={StyleSheet.absoluteFill} onStartShouldSetResponder={() => true} />
);

/** Darkens what is behind a sheet, and lets touches through. */
export function SheetShade({ isOpen, color = Colors.BlackTrue }: { isOpen: boolean; color?: string }) {
  // The shade stays mounted while closed, at opacity 0. Its 200 ms are shorter than the panel's
  // 300, so it settles before the panel does.
  return (
    <MovingView
      property="opacity"
      expanded={isOpen}
      animateToInitialValue={isOpen}
      valueExpanded={0.4}
      valueCollapsed={0}
      duration={200}
      easing={SHEET_EASING}
      style={[styles.shade, { backgroundColor: color }]}
    />
  );
}

/** Returns what a sheet shows: the content anew at each opening, and its last state while the sheet slides out. */
export function useSheetContent(isOpen: boolean, content: ReactNode) {
  // `isOpen` is the value seen at the last render, `isMounted` tells whether there is content at
  // all, and `opening` numbers the openings. From closed, the first opening gives mounted and 1;
  // closing keeps both, so the content retains its state while it slides out; `onClosed` then
  // unmounts it, and the next opening gives 2, a new key and thus new content.
  const [state, setState] = useState({ isOpen, isMounted: isOpen, opening: 0 });
  // State is set during rendering so that React renders again at once, before anything outdated is
  // shown. Without the comparison this would loop endlessly.
  if (state.isOpen !== isOpen) {
    // `Number(isOpen)` adds 1 on opening and 0 on closing. A new key on closing would reset the
    // content in full view.
    setState({ isOpen, isMounted: true, opening: state.opening + Number(isOpen) });
  }
  // Held while closed, so an owner may clear its data in the same update that closes the sheet
  // without blanking the panel on its way down.
  const shown = useHeldValue(content, !isOpen);
  // `onClosed` copies the current `isOpen` into `isMounted`, so a late call after the sheet has
  // been opened again leaves the content in place.
  return {
    content: state.isMounted && <Fragment key={state.opening}>{shown}</Fragment>,
    /** Call this when the sheet has slid out. */
    onClosed: () => setState((current) => ({ ...current, isMounted: current.isOpen })),
  };
}

interface SlidingSheetProps {
  /** The accessible name. */
  label: string;
  isOpen: boolean;
  /**
   * Asks the owner to close. The sheet does not change `isOpen` itself, so nothing moves until the
   * owner passes false.
   */
  onDismiss: () => void;
  /**
   * Both the panel's height and the distance it travels to get out of sight.
   */
  height: number;
  /** How far the open sheet is raised above its place. */
  raise?: number;
  testID?: string;
  /**
   * Applied to the moving frame after the height, so it can override that; `panelStyle` goes to
   * the rounded panel inside.
   */
  style?: StyleProp<ViewStyle>;
  panelStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A panel that slides in from below. */
export function SlidingSheet({ label, isOpen, onDismiss, raise = 0, ...props }: SlidingSheetProps) {
  const { content, onClosed } = useSheetContent(isOpen, props.children);
  // Held like the content, so that a height changed on closing neither resizes the panel nor moves
  // its target during the slide.
  const height = useHeldValue(props.height, !isOpen);
  useBackButton(onDismiss, isOpen);
  // The frame is anchored to the bottom, so shifting it down by its own height puts it just below
  // its parent. With a height of 400 and a raise of 20 it moves from 400 to -20. Only a completed
  // closing slide calls `onClosed`; one interrupted by a new opening must not unmount the content.
  // The closed frame itself stays mounted, with its dialog inert.
  return (
    <MovingView
      property="translateY"
      expanded={isOpen}
      animateToInitialValue={isOpen}
      valueExpanded={-raise}
      valueCollapsed={height}
      duration={300}
      easing={SHEET_EASING}
      onAnimationComplete={({ finished }) => finished && !isOpen && onClosed()}
      testID={props.testID}
      style={[styles.sheet, { height }, props.style]}
    >
      <Squircle topLarge style={[sheetStyles.panel, props.panelStyle]}>
        <DialogView
          label={label}
          isOpen={isOpen}
          onDismiss={onDismiss}
          {...inertProps(!isOpen)}
          style={styles.content}
        >
          {content}
        </DialogView>
      </Squircle>
    </MovingView>
  );
}

export function LargeSpinner({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <ActivityIndicator
      aria-label="Loading"
      size="large"
      color={Colors.BlueLight}
      style={[styles.spinner, style]}
    />
  );
}

/**
 * The icon sits in a 48 by 48 touch area in the top right corner of the parent. `size` changes the
 * icon alone, and `style` comes last, so it can move the area.
 */
export function CloseButton({
  onPress,
  testID,
  color = Colors.Grey,
  size = 14,
  style,
}: ButtonProps & { color?: string; size?: number; style?: StyleProp<ViewStyle> }) {
  return (
    <Touchable label="Close" onPress={() => onPress()} testID={testID} style={[styles.close, style]}>
      <Icon name="close" size={size} color={color} />
    </Touchable>
  );
}

/** A centred title above a divider. */
export function SheetHeader({
  title,
  titleTestID,
  children,
}: {
  title: string;
  titleTestID?: string;
  /**
   * Placed below the title, within a header whose height is fixed at 72.
   */
  children?: ReactNode;
}) {
  return (
    <View style={styles.header}>
      <Text
        compact
        bold
        size={18}
        lineHeight={24}
        color={Colors.Purple}
        textAlign="center"
        testID={titleTestID}
      >
        {title}
      </Text>
      {children}
    </View>
  );
}

export function SheetTextButton({ text, onPress, testID }: ButtonProps & { text: string }) {
  return (
    <Touchable onPress={() => onPress()} testID={testID} style={styles.textButton}>
      <Text compact bold uppercase size={12} letterSpacing={1.5} color={Colors.Grey}>
        {text}
      </Text>
    </Touchable>
  );
}

interface ToastProps {
  message: string;
  color: string;
  timeout: number;
  /** Distance from the bottom of the parent, before the toast rises. */
  bottom: number;
  /**
   * Called when the toast has dropped back, not when its time runs out, so the owner can remove it
   * here without cutting off the motion.
   */
  onHidden: () => void;
}

/**
 * Spread into both nested views, so that the rise and the fade stay in step. The first rise has to
 * be animated as well, because the toast is mounted already raised.
 */
const TOAST_MOTION = { animateToInitialValue: true, duration: 250, easing: SHEET_EASING };

/** A short notice that rises above a sheet and drops back. Give it a new `key` for each message. */
export function SheetToast({ message, color, timeout, bottom, onHidden }: ToastProps) {
  useAnnouncement(message);
  // `isInTimeout` drives both motions: while true the toast rises and fades in, then it drops and
  // fades out. With a `bottom` of 80 it rests 104 above the parent's edge. Only the outer view
  // reports completion, so a drop calls `onHidden` once, not twice.
  return (
    <ToastTimer timeout={timeout}>
      {({ isInTimeout }) => (
        <MovingView
          {...TOAST_MOTION}
          property="translateY"
          expanded={isInTimeout}
          valueExpanded={-24}
          valueCollapsed={0}
          onAnimationComplete={({ finished }) => finished && !isInTimeout && onHidden()}
          style={[styles.toastRow, { bottom }]}
        >
          <MovingView
            {...TOAST_MOTION}
            property="opacity"
            expanded={isInTimeout}
            valueExpanded={1}
            valueCollapsed={0}
          >
            <View role="alert" style={[styles.toast, { backgroundColor: color }]}>
              <Text compact bold size={10} letterSpacing={1} color={Colors.White}>
                {message}
              </Text>
            </View>
          </MovingView>
        </MovingView>
      )}
    </ToastTimer>
  );
}

export const sheetStyles = StyleSheet.create({
  /** For the frame around a sheet: it covers the screen, but only its children take touches. */
  overlay: { position: 'absolute', inset: 0, pointerEvents: 'box-none' },
  panel: { flex: 1, backgroundColor: Colors.White },
});

/**
 * `toastRow` spans the full width to centre the toast, so it must let touches through to what lies
 * beside and beneath it.
 */
const styles = StyleSheet.create({
  shade: { position: 'absolute', inset: 0, pointerEvents: 'none' },
  sheet: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  content: { flex: 1 },
  spinner: { padding: 24 },
  close: {
    position: 'absolute',
    top: 12,
    right: 12,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
  },
  header: {
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2,
    borderBottomColor: Colors.GreyLight2,
  },
  textButton: { height: 48, paddingHorizontal: 24, alignItems: 'center', justifyContent: 'center' },
  toastRow: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  toast: { marginBottom: 16, paddingHorizontal: 16, paddingVertical: 12, borderRadius: 8 },
});
