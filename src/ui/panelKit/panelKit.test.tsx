/*
 * Tests the panel controls through rendered DOM events: presses and drags, touch propagation,
 * style merging, list gaps, text input tracking, dialogs and image picking. Many tests collect
 * callbacks in a log or mock and compare the whole sequence, so order and repetition count as much
 * as the calls themselves. Platform services are swapped with `replace`, and debounced behavior
 * runs on fake timers, where the exact millisecond matters.
 */
import { act, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { StyleSheet, View } from 'react-native';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { imagePicker } from '#/platform/imagePicker';
import { placement } from '#/platform/placement';
import { replace } from '#/platform/testing/replace';
import { ButtonWrapper } from './ButtonWrapper';
import { ConfirmDialog, OkayDialog } from './dialogs';
import { ImageFilePicker } from './ImageFilePicker';
import { Input } from './Input';
import { KzView } from './KzView';
import { List } from './List';
import { MobileFriendlyTextInputTracker } from './MobileFriendlyTextInputTracker';
import { mergePresets } from './presets';
import type { PressMoveEvent, PressReleaseEvent } from './pressEvents';
import { Spacer } from './Spacer';
import { TextButton } from './TextButton';
import { textInputBus } from './textInputBus';

/**
 * A `buttons` value of 1 reports the primary mouse button as held, as it is during a drag.
 */
const at = (clientX: number, clientY: number) => ({ clientX, clientY, buttons: 1 });

describe('a button that may be dragged into the scene', () => {
  // It covers 100 to 148 in both directions, on a surface of 400 by 800.
  const onPage = (event: PressReleaseEvent) => [event.getNormalizedX(400), event.getNormalizedY(800)];

  // Reports left, top, width and height synchronously, so the button's bounds are known as soon as
  // it asks for them.
  beforeEach(() => replace(placement, { measureOnPage: (_, callback) => callback(100, 100, 48, 48) }));

  // Two-number entries come from a release, four-number entries from a move with its deltas. The
  // point (120, 120) gives 2 * 120 / 400 - 1 = -0.4 and 1 - 2 * 120 / 800 = 0.7. Moving from there
  // to (200, 400) gives the position 0, 0 and the deltas 2 * 80 / 400 = 0.4 and -2 * 280 / 800 =
  // -0.7. A release outside the button logs no press.
  test.each([
    ['released over it', [], ['in', 'out', 'press', [-0.4, 0.7]]],
    ['released outside', [[200, 400]], ['in', 'out', [0, 0, 0.4, -0.7], [0, 0]]],
    [
      'slid off and back',
      [
        [200, 400],
        [120, 120],
      ],
      ['in', 'out', [0, 0, 0.4, -0.7], 'in', [-0.4, 0.7, -0.4, 0.7], 'out', 'press', [-0.4, 0.7]],
    ],
  ])('%s', (_, moves, expected) => {
    // One log for all handlers, so that their relative order is checked too.
    const log: unknown[] = [];
    const onPressMove = (event: PressMoveEvent) =>
      log.push([...onPage(event), event.getNormalizedDeltaX(400), event.getNormalizedDeltaY(800)]);
    render(
      <ButtonWrapper
        onPressIn={() => log.push('in')}
        onPressOut={() => log.push('out')}
        onPress={() => log.push('press')}
        onPressMove={onPressMove}
        onPressRelease={(event) => log.push(onPage(event))}
      />,
    );
    const button = screen.getByRole('button');
    fireEvent.mouseDown(button, at(120, 120));
    // Remembers where the pointer is, so the mouse is released at the last move, or at the
    // starting point if there was none.
    let last = [120, 120];
    for (const move of moves) {
      // Sent to the body, not the button: the drag has to be followed after the pointer has left
      // the button.
      fireEvent.mouseMove(document.body, at(move[0] as number, move[1] as number));
      last = move;
    }
    fireEvent.mouseUp(document.body, at(last[0] as number, last[1] as number));
    // Rounds to one decimal to hide floating-point noise. Adding 0 turns -0 into 0, which toEqual
    // would otherwise treat as different.
    const rounded = log.map((entry) =>
      Array.isArray(entry) ? entry.map((part) => Math.round(part * 10) / 10 + 0) : entry,
    );
    expect(rounded).toEqual(expected);
  });

  // An uncancelable touchend can't be prevented, so the button is expected not to try.
  test.each([true, false])('prevents the click after a touch, if that is possible (%s)', (cancelable) => {
    render(<ButtonWrapper />);
    const button = screen.getByRole('button');
    const touches = [{ identifier: 0, target: button, pageX: 120, pageY: 120 }];
    fireEvent.touchStart(button, { touches, changedTouches: touches });
    // Created separately from its dispatch so that preventDefault can be spied on first. `touches`
    // is empty because the finger has lifted; changedTouches still names it.
    const end = createEvent.touchEnd(button, { touches: [], changedTouches: touches, cancelable });
    const preventDefault = vi.spyOn(end, 'preventDefault');
    fireEvent(button, end);
    expect(preventDefault).toHaveBeenCalledTimes(cancelable ? 1 : 0);
  });

  test("a long touch can begin a drag, without the browser's context menu", () => {
    const onPressRelease = vi.fn();
    render(<ButtonWrapper onPressMove={() => {}} onPressRelease={onPressRelease} />);
    const button = screen.getByRole('button');
    const touches = [{ identifier: 0, target: button, pageX: 120, pageY: 120 }];
    fireEvent.touchStart(button, { touches, changedTouches: touches });
    // fireEvent returns false when a handler prevented the default action, which here is opening
    // the menu.
    expect(fireEvent.contextMenu(button)).toBe(false);
    fireEvent.touchEnd(button, { touches: [], changedTouches: touches });
    // The release still arrives, so the contextmenu event has not ended the gesture.
    expect(onPressRelease).toHaveBeenCalledOnce();
  });

  test('can be pressed by keyboard, and ignores the synthetic click after a touch', () => {
    const onPress = vi.fn();
    render(<ButtonWrapper onPress={onPress} />);
    // A nonzero detail marks a click that a pointer produced; isAssistiveClick returns false for
    // it.
    fireEvent.click(screen.getByRole('button'), { detail: 1 });
    expect(onPress).not.toHaveBeenCalled();
    // Without an explicit detail the click has 0, as one made by keyboard does.
    fireEvent.click(screen.getByRole('button'));
    expect(onPress).toHaveBeenCalledOnce();
  });
});

test('a touch inside a view that stops propagation does not reach its ancestors', () => {
  const ancestorHandler = vi.fn();
  const ownHandler = vi.fn();
  render(
    <View onTouchStart={ancestorHandler}>
      <KzView stopEventPropagation testID="stops" />
      <KzView stopEventPropagation onTouchStart={ownHandler} testID="own" />
    </View>,
  );
  const touches = [{ identifier: 0, target: document.body, pageX: 0, pageY: 0 }];
  // Only the start goes to the view itself; the move and end go to the body, and they finish the
  // gesture before the next one begins.
  const touch = (id: string) => {
    fireEvent.touchStart(screen.getByTestId(id), { touches, changedTouches: touches });
    fireEvent.touchMove(document.body, { touches, changedTouches: touches });
    fireEvent.touchEnd(document.body, { touches: [], changedTouches: touches });
  };
  touch('stops');
  expect(ancestorHandler).not.toHaveBeenCalled();
  touch('own');
  // The ancestor's count was 0 until now, so its one call comes from the second view: a view's own
  // onTouchStart takes the place of the stopping handler.
  expect([ownHandler, ancestorHandler].map((handler) => handler.mock.calls.length)).toEqual([1, 1]);
});

test('merges presets key by key', () => {
  // The nested array flattens to width 1 and height 2; the second preset then changes only the
  // width, giving 3 and 2.
  const preset = { button: [{ width: 1, height: 1 }, [{ height: 2 }]], text: null };
  expect(mergePresets([preset, { button: { width: 3 }, image: { width: 4 } }])).toMatchObject({
    button: { width: 3, height: 2 },
    image: { width: 4 },
  });
  // Anything but an array is returned as the same object, not a copy.
  expect(mergePresets(preset)).toBe(preset);
});

test('selected styles apply last, and a custom style replaces the box style of a text button', () => {
  const preset = { button: { width: 100 }, buttonSelected: { width: 200 }, text: { fontSize: 20 } };
  // Unmounts after each reading, because getByRole fails when it finds more than one button.
  const measure = (props: object) => {
    const view = render(
      <TextButton preset={preset} {...props}>
        Go
      </TextButton>,
    );
    const { width } = getComputedStyle(screen.getByRole('button'));
    const { fontSize } = screen.getByText('Go').style;
    view.unmount();
    return [width, fontSize];
  };
  expect(measure({})).toEqual(['100px', '20px']);
  expect(measure({ selected: true })).toEqual(['200px', '20px']);
  // The custom style drops both preset widths, hence the empty string, but the text keeps its
  // preset size.
  expect(measure({ selected: true, style: { height: 5 } })).toEqual(['', '20px']);
});

test('only items have gaps between them', () => {
  // Recognizes gaps by their inline width, which matches the spacing of 12 used below.
  const measure = (list: React.ReactElement) =>
    render(list).container.querySelectorAll('[style*="width: 12px"]');
  const item = ({ item: name }: { item: string }) => <View testID={name} />;
  // Three items have two gaps between them; plain children, tested next, get none.
  expect(
    measure(<List spacing={12} data={['a', 'b', 'c']} keyExtractor={String} renderItem={item} />),
  ).toHaveLength(2);
  expect(
    measure(
      <List spacing={12}>
        <View />
        <View />
      </List>,
    ),
  ).toHaveLength(0);
  // `type` is the function inside the memo wrapper, called directly without rendering. Size 0
  // falls back to the default side, here 8.
  expect(StyleSheet.flatten(Spacer.type({ size: 0 }).props.style)).toEqual({ width: 8, height: 8 });
});

describe('with fake timers', () => {
  // Vitest runs the returned function as cleanup after each test.
  beforeEach(() => {
    vi.useFakeTimers();
    return () => vi.useRealTimers();
  });
  // Advancing inside act lets React apply the state updates that the timers cause.
  const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

  test('tracks an open text input, including while focus moves to the next one', async () => {
    const log: string[] = [];
    const view = (inputs: string[]) => (
      <MobileFriendlyTextInputTracker>
        {({ isTextInputOpened }) => (
          <View testID={isTextInputOpened ? 'open' : 'closed'}>
            {inputs.map((name) => (
              <Input
                key={name}
                testID={name}
                onFocus={() => log.push(`${name} focus`)}
                onBlur={() => log.push(`${name} blur`)}
              />
            ))}
          </View>
        )}
      </MobileFriendlyTextInputTracker>
    );
    const { rerender } = render(view(['a', 'b']));
    screen.getByTestId('a').focus();
    await wait(23);
    // The show event waits UI_DEBOUNCE_TIME_MS + 4, which is 24 ms here: still closed at 23, open
    // one millisecond later.
    expect([log, textInputBus.isTextInputOpened()]).toEqual([['a focus'], false]);
    await wait(1);
    expect(textInputBus.isTextInputOpened()).toBe(true);
    // In a wide window no panel makes way for the keyboard, whenever it opens.
    render(view([]));
    // Covers both trackers, the one mounted before the input opened and the one mounted while it
    // was already open.
    expect(screen.getAllByTestId('closed')).toHaveLength(2);

    screen.getByTestId('b').focus();
    await wait(30);
    // The DOM blurs a before it focuses b, yet a's onBlur is expected after b's onFocus.
    expect(log).toEqual(['a focus', 'b focus', 'a blur']);
    // The hide for a takes effect after 22 ms and the show for b after 24, so the final state is
    // open.
    expect(textInputBus.isTextInputOpened()).toBe(true);

    // Removes the focused input b; its hide must still be reported, 22 ms later.
    rerender(view(['a']));
    await wait(22);
    expect(textInputBus.isTextInputOpened()).toBe(false);
  });

  test('a dialog fires once, and a press outside picks the safe option', async () => {
    const onChoice = vi.fn();
    // Sets the clock by hand, apart from the fake timers, to control how long the dialog seems to
    // have been open.
    const now = vi.spyOn(Date, 'now').mockReturnValue(0);
    onTestFinished(() => now.mockRestore());
    const dialog = render(
      <ConfirmDialog onConfirmCb={() => onChoice('yes')} onCancelCb={() => onChoice('no')} />,
    );
    expect(screen.getByText('Are you sure?')).toBeTruthy();
    // The backdrop comes first because Dialog renders it before the buttons. It is aria-hidden, so
    // a role query would skip it.
    const [outside] = dialog.container.querySelectorAll('[role=button], button');
    // The second press of the double tap that opened it.
    fireEvent.click(outside as Element);
    await wait(20);
    now.mockReturnValue(300);
    // Yes is pressed twice and the backdrop once, all before the debounce time has passed.
    for (const element of [screen.getByText('Yes'), screen.getByText('Yes'), outside as Element]) {
      fireEvent.mouseDown(element, at(0, 0));
      fireEvent.mouseUp(element, at(0, 0));
    }
    expect(onChoice).not.toHaveBeenCalled();
    await wait(20);
    // The two presses of Yes become one call; the outside press has its own debounce and counts as
    // no. The very first click on the backdrop left no call.
    expect(onChoice.mock.calls).toEqual([['yes'], ['no']]);

    const okay = render(<OkayDialog onConfirmCb={() => onChoice('okay')} />);
    now.mockReturnValue(600);
    // Searches the new container only, since the confirm dialog is still mounted. The clock stands
    // 300 ms after this dialog opened, so the outside press counts.
    fireEvent.click(okay.container.querySelector('[role=button], button') as Element);
    await wait(20);
    expect(onChoice).toHaveBeenLastCalledWith('okay');
  });
});

// Each row gives the outcome of `pick` and the entries expected after 'pressed'. Cancelling
// resolves to undefined and reports nothing, while a rejection reaches onErrorCb.
test.each([
  ['cancelled', async () => undefined, []],
  [
    'denied',
    async () => {
      throw new Error('No camera');
    },
    [['error', 'No camera']],
  ],
  [
    'completed',
    async () => ({ uri: 'blob:1', width: 1, height: 1 }),
    [['picked', { fileData: 'data:image/jpeg;base64,QUJD', path: null }]],
  ],
])('handles an image request that is %s', async (_, pick, expected) => {
  const log: unknown[] = [];
  // The string from readJpeg is expected back in fileData behind a JPEG data URL prefix.
  replace(imagePicker, { pick, readJpeg: async () => 'QUJD' });
  render(
    <ImageFilePicker
      onPress={() => log.push('pressed')}
      onPickedCb={(image) => log.push(['picked', image])}
      onErrorCb={(error) => log.push(['error', (error as Error).message])}
    />,
  );
  fireEvent.click(screen.getByRole('button', { name: 'Pick an image' }));
  // Polls because the result arrives asynchronously after the click.
  await vi.waitFor(() => expect(log).toEqual(['pressed', ...expected]));
});
