import { createMockSimulator } from '#/host/mocks/createMockSimulator';
import type { Input } from '#/runtime';
import { ExtensionActionEmitter } from '../contract/ExtensionActionEmitter';
import type { ExtensionBase } from '../contract/ExtensionBase';
import type { ExtensionMode } from '../contract/ExtensionModes';
import { mountExtension, unmountExtension } from '../contract/mountExtension';
import { MockExtensionAPI } from './MockExtensionAPI';

async function createMockExtensionDataActionEmitter() {
  const layerSimulator = await createMockSimulator();
  return {
    extensionActionEmitter: new ExtensionActionEmitter(layerSimulator),
    layerSimulator,
    scene: layerSimulator.getScene(),
  };
}

/** Creates an extension with its environment, and applies the editor's focus and mode rules. */
async function createMockExtensionData<E extends ExtensionBase>(ExtensionClass: new () => E) {
  const extension = new ExtensionClass();
  const api = new MockExtensionAPI();
  const { inputEmitter } = api;

  const setFocus = (isFocused: boolean) => {
    if (extension.isFocused === isFocused) return;
    extension.__setFocused(isFocused);
    if (isFocused) {
      inputEmitter.enable();
      extension.onEnterFocus();
    } else {
      inputEmitter.disable();
      extension.onExitFocus();
    }
  };

  const setMode = (mode: ExtensionMode) => {
    const before = extension.mode;
    if (mode === before) return;
    extension.__setMode(mode);
    extension.onChangeMode(before, mode);
    if (extension.isFocused && !extension.shouldStayFocused()) setFocus(false);
  };

  return {
    api: () => api,
    scene: () => api.scene,
    extension: () => extension,
    setExtensionFocus: () => setFocus,
    setExtensionMode: () => setMode,
    emitInput: () => (input: Input, payload?: unknown) => inputEmitter.inputEmitter().emit(input, payload),
    mountExtension: () => () => mountExtension(extension, api),
    unmountExtension: () => () => unmountExtension(extension, inputEmitter),
    changeViewMode: () => (mode: ReturnType<typeof api.viewMode>) => {
      api.viewMode = () => mode;
    },
  };
}

/** Test doubles for extension authors. */
export const mocks = { createMockExtensionDataActionEmitter, MockExtensionAPI, createMockExtensionData };
