import { HardwareInputs, type InputHandler, LifecycleInputs } from '#/runtime';
import type { ExtensionAPI } from './ExtensionAPI';
import type { ExtensionBase } from './ExtensionBase';
import type { ExtensionInputEmitter } from './ExtensionInputEmitter';

/** An extension need not derive from the base class, so hooks are optional. */
export type Extension = Pick<ExtensionBase, 'mount' | 'unmount'> &
  Partial<
    Pick<
      ExtensionBase,
      | 'onUpdate'
      | 'onViewportUpdate'
      | 'onFixedUpdate'
      | 'onEnterFocus'
      | 'onExitFocus'
      | 'onChangeMode'
      | 'shouldStayFocused'
      | 'releaseCamera'
    >
  >;

const HOOKS = [
  ['onUpdate', LifecycleInputs.UPDATE],
  ['onViewportUpdate', HardwareInputs.VIEWPORT_UPDATED],
  ['onFixedUpdate', LifecycleInputs.FIXED_UPDATE],
] as const;

/** Does not await an async mount. */
export function mountExtension(extension: Extension, api: ExtensionAPI): void {
  extension.mount(api);
  for (const [hook, input] of HOOKS) {
    if (extension[hook]) api.inputEmitter.on(input, extension[hook] as InputHandler);
  }
}

export function unmountExtension(extension: Extension, inputEmitter: ExtensionInputEmitter): void {
  for (const [hook, input] of HOOKS) {
    if (extension[hook]) inputEmitter.remove(input, extension[hook] as InputHandler);
  }
  extension.unmount();
}
