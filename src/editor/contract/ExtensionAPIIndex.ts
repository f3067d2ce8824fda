// The whole contract, test doubles included. App code imports by file, which keeps the doubles out of the bundle.

export { mocks } from '../testing/mocks';
export { ExtensionActionEmitter } from './ExtensionActionEmitter';
export { ExtensionAPI } from './ExtensionAPI';
export { ExtensionBase } from './ExtensionBase';
export { ExtensionFocusComponent, ExtensionFocusFilters } from './ExtensionFocusComponent';
export { ExtensionInputEmitter } from './ExtensionInputEmitter';
export { ExtensionModes } from './ExtensionModes';
export { ManipulationExcluderComponent } from './ManipulationExcluderComponent';
export { mountExtension, unmountExtension } from './mountExtension';
