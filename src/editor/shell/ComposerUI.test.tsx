/*
 * Tests the editor's UI as a user meets it: `mountComposer` builds an editor, the controller's UI
 * is rendered to a DOM, and the checks go by role, label and text. The extensions registered below
 * are shared by name, and the `editorExtensions` flag picks which ones a test loads. `show` covers
 * the usual start; tests that must act before the first render, or wrap the UI, mount and render
 * themselves. Manager and emitter calls made after rendering run inside `act`, so that React has
 * updated before the next check.
 */
import { act, fireEvent, isInaccessible, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, onTestFinished, test, vi } from 'vitest';
import { MockKeyValueStore } from '#/host/mocks/MockKeyValueStore';
import { MockSpaceInterface } from '#/host/mocks/MockSpaceInterface';
import { PersistenceType, TransformComponent } from '#/runtime';
import { AvatarComponent } from '../avatars/AvatarComponent';
import { ExtensionBase } from '../contract/ExtensionBase';
import { type ComposerOptions, mountComposer } from '../testing/mountComposer';
import { registerTestExtension } from '../testing/registerTestExtension';
import { CameraModeCtxProvider } from './CameraModeCtx';

class Counter extends ExtensionBase<{ count: number }> {
  override state = { count: 0 };
}

registerTestExtension('counter', {
  uiName: 'Count',
  entryPoint: Counter,
  // The count lives in the extension, not in React state, so a changed text proves that the panel
  // renders again on the extension's `setState`.
  uiComponent: ({ extension }: { extension: Counter }) => (
    <Text onPress={() => extension.setState({ count: extension.state.count + 1 })}>
      Counted {extension.state.count}
    </Text>
  ),
  tutorialHeader: 'Counting',
  tutorialImageSource: 'counting.png',
});
// Has no panel or tutorial texts, so it can take the focus away from `counter` without showing
// content of its own.
registerTestExtension('plain', { showAvatarButton: true });

/**
 * Holds the camera for as long as it has the focus, in contrast to `counter`, which leaves the
 * controls alone.
 */
class CameraHolder extends ExtensionBase {
  override onEnterFocus() {
    this.api.viewUtils.disableControls();
  }
  override onExitFocus() {
    this.api.viewUtils.enableControls();
  }
}
registerTestExtension('cameraHolder', { entryPoint: CameraHolder });

async function show(options: ComposerOptions) {
  // The options are spread last, so a test that passes `flags` replaces this whole object and must
  // name its extensions again.
  const editor = await mountComposer({ flags: { editorExtensions: 'counter,plain' }, ...options });
  render(editor.controller.createUi());
  return editor;
}

/**
 * Role queries skip elements that are hidden from accessibility, so this gives null for a picker
 * entry that is mounted but hidden.
 */
const button = (name: string) => screen.queryByRole('button', { name });
/**
 * `getByRole` throws when nothing matches, so each press also checks that the button can be
 * reached.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const isShown = (text: string | RegExp) => screen.queryByText(text) !== null;

test('Edit reveals the picker, whose entries toggle a panel that follows its extension', async () => {
  await show({ settings: { canEdit: true } });
  expect(button('Count')).toBeNull();
  press('Edit');
  press('Count');
  fireEvent.click(screen.getByText('Counted 0'));
  expect(isShown('Counted 1')).toBe(true);
  press('Count');
  expect(isShown(/Counted/)).toBe(false);
});

test("the app's information panel hides a panel, also if it was opened before the editor", async () => {
  const { manager, controller } = await mountComposer({ flags: { editorExtensions: 'counter' } });
  const { inputEmitter } = manager.uapi();
  // Sent before any UI exists, so the panel can start hidden only if the state is remembered
  // outside React.
  inputEmitter.emit('APP_EVENT_INFO_PANEL', true);
  manager.setFocus('counter');
  render(controller.createUi());
  // `getByText` would throw if the panel were gone, so this checks that it is mounted but hidden.
  const isHidden = () => isInaccessible(screen.getByText('Counted 0'));
  expect(isHidden()).toBe(true);
  act(() => inputEmitter.emit('APP_EVENT_INFO_PANEL', false));
  expect(isHidden()).toBe(false);
});

test('a locked space refuses Edit with a note', async () => {
  const { manager } = await show({
    settings: { canEdit: true },
    space: new MockSpaceInterface({ isEditable: false }),
  });
  expect(screen.queryByRole('alert')).toBeNull();
  press('Edit');
  // Compares mode and note together: the refusal has to explain itself and also leave the mode at
  // Play.
  expect([manager.mode(), screen.getByRole('alert').textContent]).toEqual([
    'Play',
    'Edit locked while video preview is processing',
  ]);
});

test('a user who has edited is told about failed saves, and asked before a reload', async () => {
  // Only `Date` is faked. Real timers and promises keep running, which the awaited `act` relies
  // on.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  // Rejects each write, so no save can succeed.
  const kvs = Object.assign(new MockKeyValueStore(), { set: () => Promise.reject(new Error('offline')) });
  const space = new MockSpaceInterface({ roomName: 'room' });
  const { scene, step } = await show({ settings: { canEdit: true }, kvs, space });
  scene.createEntity({ persistence: PersistenceType.Scene }).attachSynced(new TransformComponent());
  // Jumps 60 000 ms ahead without waiting, before the one step that follows.
  vi.setSystemTime(Date.now() + 60_000);
  await act(async () => step());
  const notice = () => screen.queryByRole('status')?.textContent;
  // `dispatchEvent` returns false once a listener cancels the event, so false means that the
  // browser would ask before leaving.
  const mayReload = () => dispatchEvent(new Event('beforeunload', { cancelable: true }));
  // The saves already fail here, but a user who has not entered Edit is neither told nor held
  // back.
  expect([notice(), mayReload()]).toEqual([undefined, true]);
  press('Edit');
  expect([notice(), mayReload()]).toEqual(['Your changes are not saved yet.', false]);
  // Leaving Edit must not withdraw the warning, as the user's own changes are still at risk.
  press('View');
  expect(notice()).toBe('Your changes are not saved yet.');
});

test('a visitor has no Edit, but can show an avatar', async () => {
  const { scene } = await show({});
  expect(button('Edit')).toBeNull();
  fireEvent.click(screen.getByRole('switch', { name: 'Avatar' }));
  expect(scene.componentCount(AvatarComponent)).toBe(1);
});

test('the first-person button ends an extension only if that holds the camera', async () => {
  const { manager, controller } = await mountComposer({
    flags: { editorExtensions: 'counter,cameraHolder', enableCameraModes: true },
    settings: { canEdit: true, editMode: true },
  });
  const toggleMode = vi.fn();
  render(
    <CameraModeCtxProvider mode="Inspector" toggleMode={toggleMode}>
      {controller.createUi()}
    </CameraModeCtxProvider>,
  );
  // Pairs of the extension to focus and the focus expected after the press: `counter` stays,
  // `cameraHolder` gives way to no focus.
  for (const [name, remaining] of [
    ['counter', 'counter'],
    ['cameraHolder', ''],
  ] as const) {
    act(() => manager.setFocus(name));
    press('Switch to first-person view');
    expect(manager.focus()).toBe(remaining);
  }
  // The camera mode changes in both rounds, whether or not an extension had to end.
  expect(toggleMode).toHaveBeenCalledTimes(2);
});

test("an open tutorial follows the mode, closes for the app's information panel, and stays closed after it was unavailable", async () => {
  const { manager } = await show({ settings: { canEdit: true, editMode: true } });
  expect(button('Help')).toBeNull();
  press('Count');
  press('Help');
  expect(isShown('Counting')).toBe(true);
  // Moving to an extension without a tutorial closes the open one, and coming back to `counter`
  // must not open it again.
  press('plain');
  press('Count');
  expect(isShown('Counting')).toBe(false);
  press('Help');
  // Changing the mode swaps the text of the open tutorial instead of closing it.
  act(() => manager.setMode('Play'));
  expect(isShown('Explore')).toBe(true);
  act(() => manager.uapi().inputEmitter.emit('APP_EVENT_INFO_PANEL', true));
  expect(isShown('Explore')).toBe(false);
});
