import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { FilterExtension } from './FilterExtension';
import { FilterUI } from './FilterUI';

export const FilterExtensionManifest: ExtensionManifest<FilterExtension> = {
  extensionName: 'filter',
  uiName: 'Filter',
  entryPoint: FilterExtension,
  uiComponent: FilterUI,
  modes: ['AR', 'REMOTE'],
  blockNonOwners: true,
};
