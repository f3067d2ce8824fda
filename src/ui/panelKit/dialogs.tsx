/*
 * Builds the confirm and acknowledge dialogs on one shared Dialog, which lays a dark backdrop
 * under a prompt and the buttons passed as children. Presses on a button or the backdrop, and
 * dismissal through DialogView, go through a debounced callback before they reach the caller. The
 * dialogs hold no open or closed state: the parent has to unmount them in its callbacks.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { useWindowSize } from '../appKit/useWindowSize';
import { DialogView } from '../DialogView';
import { useBackdropPress } from '../useBackdropPress';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { KzText } from './KzText';
import { KzTouchableOpacity } from './KzTouchableOpacity';
import { KzView } from './KzView';
import { List } from './List';
import { Spacer } from './Spacer';
import { STOP_PROPAGATION } from './stopPropagation';
import { TextButton } from './TextButton';
import { UI_DEBOUNCE_TIME_MS } from './timing';
import { useDebounced } from './useDebounced';

/** The window height that a dialog above a panel needs. In a lower window it covers the panel. */
const MIN_WINDOW_HEIGHT = 420;

/**
 * An upper limit; ConfirmDialog narrows its buttons when half the window is too small for this.
 */
const BUTTON_WIDTH = 160;
/**
 * Applied on each side of a button, so one button takes up its width plus twice this value.
 */
const BUTTON_MARGIN = 10;

interface DialogProps {
  /**
   * Shown as the prompt and also used as the dialog's accessibility label.
   */
  promptText: string;
  /**
   * Runs for a backdrop press and for DialogView's onDismiss, so it must be the choice that is
   * acceptable without an explicit answer.
   */
  onPressOutside: () => void;
  children: ReactNode;
}

/** A modal prompt with buttons. */
function Dialog({ promptText, onPressOutside, children }: DialogProps) {
  // Filters backdrop presses only; onDismiss below gets the unfiltered callback. The second tap of
  // a double tap that opened the dialog must not close it again.
  const onPressBackdrop = useBackdropPress(onPressOutside);
  // Drives the bottom margin, which goes negative in low windows: a height of 400 gives 400 - 420
  // = -20, while 800 is capped at 0.
  const { height } = useWindowSize();
  return (
    <>
      {/* Hidden from screen readers: the buttons offer the same action. */}
      <KzView pointerEvents="auto" stopEventPropagation aria-hidden>
        <KzTouchableOpacity
          style={styles.backdrop}
          activeOpacity={1}
          focusable={false}
          onPress={onPressBackdrop}
        />
      </KzView>
      <DialogView
        label={promptText}
        onDismiss={onPressOutside}
        {...STOP_PROPAGATION}
        style={[styles.dialog, { marginBottom: Math.min(0, height - MIN_WINDOW_HEIGHT) }]}
      >
        <List scrollEnabled={false} style={styles.fromTop}>
          <KzView stopEventPropagation style={styles.prompt}>
            <KzText style={styles.promptText}>{promptText}</KzText>
          </KzView>
          <Spacer />
          {children}
        </List>
      </DialogView>
    </>
  );
}

export interface ConfirmDialogProps {
  promptText?: string;
  confirmText?: string;
  cancelText?: string;
  onConfirmCb: () => void;
  onCancelCb: () => void;
  confirmButtonTestID?: string;
  cancelButtonTestID?: string;
}

/** A yes/no dialog. Pressing outside counts as no. */
export function ConfirmDialog({
  promptText = 'Are you sure?',
  confirmText = 'Yes',
  cancelText = 'No',
  onConfirmCb,
  onCancelCb,
  confirmButtonTestID,
  cancelButtonTestID,
}: ConfirmDialogProps) {
  // Cancel and confirm are debounced separately, so repeated presses of one choice collapse into
  // one call, but presses of both are both delivered. The empty tuple type is why the handlers
  // below wrap the calls and drop the press event.
  const cancel = useDebounced<[]>(onCancelCb, UI_DEBOUNCE_TIME_MS);
  const confirm = useDebounced<[]>(onConfirmCb, UI_DEBOUNCE_TIME_MS);
  // Fits two buttons with their margins side by side. In a window 320 wide each gets 320 / 2 - 20
  // = 140, and 2 * (140 + 20) fills the 320 exactly; from 360 upwards the limit of 160 applies.
  const width = Math.min(BUTTON_WIDTH, useWindowSize().width / 2 - 2 * BUTTON_MARGIN);
  return (
    <Dialog promptText={promptText} onPressOutside={() => cancel()}>
      <List horizontal scrollEnabled={false} style={styles.buttons}>
        <TextButton
          style={[styles.button, styles.cancelButton, { width }]}
          onPress={() => cancel()}
          testID={cancelButtonTestID}
        >
          {cancelText}
        </TextButton>
        <TextButton
          style={[styles.button, styles.confirmButton, { width }]}
          onPress={() => confirm()}
          testID={confirmButtonTestID}
        >
          {confirmText}
        </TextButton>
      </List>
    </Dialog>
  );
}

export interface OkayDialogProps {
  promptText?: string;
  confirmText?: string;
  onConfirmCb: () => void;
}

/** An informational dialog. Pressing outside also acknowledges it. */
export function OkayDialog({
  promptText = 'Something Happend',
  confirmText = 'Ok',
  onConfirmCb,
}: OkayDialogProps) {
  // The button and the outside press share this one debounced function, so using both in quick
  // succession acknowledges once.
  const confirm = useDebounced<[]>(onConfirmCb, UI_DEBOUNCE_TIME_MS);
  return (
    <Dialog promptText={promptText} onPressOutside={() => confirm()}>
      <TextButton style={[styles.button, styles.confirmButton, styles.okayButton]} onPress={() => confirm()}>
        {confirmText}
      </TextButton>
    </Dialog>
  );
}

/**
 * The button styles reach TextButton as `style`, which replaces its base box style; that is why
 * padding, radius and centering are set again here. The dialog's box-none lets presses on its
 * empty areas fall through to the backdrop.
 */
const styles = StyleSheet.create({
  // Oversized to cover the screen wherever the dialog's parent is positioned.
  backdrop: {
    position: 'absolute',
    width: 100000,
    height: 100000,
    left: -50000,
    bottom: -50000,
    backgroundColor: Colors.darkOverlay,
  },
  dialog: {
    pointerEvents: 'box-none',
    width: Constants.dialogWidth,
    maxWidth: '100%',
    height: 180,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
  },
  fromTop: { justifyContent: 'flex-start' },
  prompt: {
    backgroundColor: Colors.darkOverlay,
    width: Constants.dialogWidth,
    maxWidth: '100%',
    minHeight: 100,
    padding: 10,
    borderRadius: Constants.cornerRadius,
    alignItems: 'center',
    justifyContent: 'center',
  },
  promptText: { textAlign: 'center', lineHeight: 20 },
  // The buttons' outer margins overflow the dialog equally on both sides.
  buttons: { width: Constants.dialogWidth, maxWidth: '100%' },
  button: {
    height: Constants.buttonHeight,
    borderRadius: Constants.innerRadius,
    padding: Constants.padding,
    margin: BUTTON_MARGIN,
    alignItems: 'center',
    justifyContent: 'center',
  },
  confirmButton: { backgroundColor: 'rgb(60, 154, 102)' },
  cancelButton: { backgroundColor: 'rgb(154, 50, 50)' },
  okayButton: { width: Constants.dialogWidth, maxWidth: '100%' },
});
