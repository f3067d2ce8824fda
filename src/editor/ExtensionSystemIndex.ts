export { ExtensionLifecycleEvents } from './manager/ExtensionLifecycleEvents';
export { EXTENSION_PICKER_ORDER, ExtensionManager } from './manager/ExtensionManager';
export { loadExtension, shouldAutofocusBriskoExtension } from './manager/extensionRegistry';
export { ExtensionModeToggleContainer } from './shell/ExtensionModeToggle';
export {
  ExtensionTutorialButton,
  ExtensionTutorialCtxProvider,
  ExtensionTutorialScreen,
} from './shell/ExtensionTutorial';
export { ExtensionUIContainer } from './shell/ExtensionUIContainer';
