import { expect, test, vi } from 'vitest';
import { roundtripScene } from '#/host/mocks/roundtripScene';
import { ObjectSelectionActions } from '#/host/selection/events';
import {
  type Camera,
  HardwareInputs,
  LifecycleInputs,
  NativeEventInputs,
  PersistenceType,
  Scene,
} from '#/runtime';
import { ExtensionBase } from '../contract/ExtensionBase';
import { ExtensionFocusComponent, ExtensionFocusFilters } from '../contract/ExtensionFocusComponent';
import { ManipulationExcluderComponent } from '../contract/ManipulationExcluderComponent';
import { mocks } from './mocks';

const { POINTER_DOWN } = NativeEventInputs;

class Painter extends ExtensionBase<{ colour: string; size: number }> {
  readonly calls: string[] = [];
  override state = { colour: 'red', size: 1 };
  staysFocused = false;

  override onUpdate() {
    this.calls.push('update');
  }
  override onViewportUpdate(camera: Camera) {
    this.calls.push(`view ${camera}`);
  }
  override onEnterFocus() {
    this.calls.push('focus');
  }
  override onExitFocus() {
    this.calls.push('no focus');
  }
  override onChangeMode(from: string, to: string) {
    this.calls.push(`${from} to ${to}`);
  }
  override shouldStayFocused() {
    return this.staysFocused;
  }
}

test('an extension receives screen input only while it has the focus', async () => {
  const data = await mocks.createMockExtensionData(Painter);
  const { calls } = data.extension();
  data.mountExtension()();
  data.api().inputEmitter.on(POINTER_DOWN, () => calls.push('down'));
  const emitAll = () => {
    calls.length = 0;
    for (const input of [LifecycleInputs.UPDATE, POINTER_DOWN, HardwareInputs.VIEWPORT_UPDATED]) {
      data.emitInput()(input, 'camera');
    }
    return calls.slice();
  };
  expect(emitAll()).toEqual(['update']);
  expect(data.extension().camera).toBe(data.api().initialCamera);
  data.setExtensionFocus()(true);
  data.setExtensionFocus()(true);
  expect(calls).toEqual(['update', 'focus']);
  expect(emitAll()).toEqual(['update', 'down', 'view camera']);
  data.setExtensionFocus()(false);
  expect(emitAll()).toEqual(['update']);
  data.unmountExtension()();
  expect(emitAll()).toEqual([]);
});

test.each([
  [false, ['focus', 'Play to Edit', 'no focus']],
  [true, ['focus', 'Play to Edit']],
])('a change of mode, with an extension that keeps the focus: %s', async (staysFocused, expected) => {
  const data = await mocks.createMockExtensionData(Painter);
  const extension = data.extension();
  extension.staysFocused = staysFocused;
  data.setExtensionFocus()(true);
  data.setExtensionMode()('Edit');
  data.setExtensionMode()('Edit');
  expect(extension.calls).toEqual(expected);
});

test('setState merges partial state', async () => {
  const extension = new Painter();
  const redraw = vi.fn();
  extension.__setUIUpdateCb(redraw);
  extension.setState({ size: 2 });
  expect(extension.state).toEqual({ colour: 'red', size: 2 });
  expect(redraw).toHaveBeenCalledOnce();
});

test('a handler is removed only once', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { inputEmitter } = new mocks.MockExtensionAPI();
  const handler = vi.fn();
  inputEmitter.on(LifecycleInputs.UPDATE, handler);
  inputEmitter.remove(LifecycleInputs.UPDATE, handler);
  expect(warn).not.toHaveBeenCalled();
  inputEmitter.remove(LifecycleInputs.UPDATE, handler);
  inputEmitter.inputEmitter().emit(LifecycleInputs.UPDATE, { deltaTime: 0 });
  expect(handler).not.toHaveBeenCalled();
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

test('an entity that an extension deletes is removed immediately', () => {
  const { scene, actionEmitter } = new mocks.MockExtensionAPI();
  const entity = scene.createEntity();
  actionEmitter.emit(ObjectSelectionActions.REQUEST_DELETE, { entityID: entity.id() });
  expect(scene.tryGetEntityByID(entity.id())).toBeNull();
});

test("the editor's marker components are stored with a scene", () => {
  const scene = new Scene();
  const mark = { extensionName: 'spatial-notes', mode: ExtensionFocusFilters.All };
  const entity = scene
    .createEntity({ persistence: PersistenceType.Scene })
    .attach(new ExtensionFocusComponent(mark))
    .attach(new ManipulationExcluderComponent());
  const copy = roundtripScene(scene).getEntityByID(entity.id());
  expect(copy.get(ExtensionFocusComponent).state()).toEqual(mark);
  expect(copy.has(ManipulationExcluderComponent)).toBe(true);
});
