import { ExtensionBase } from '../contract/ExtensionBase';
import type { AnyExtensionManifest } from '../contract/ExtensionManifest';
import { registerExtension } from '../manager/extensionRegistry';

/** Registers an extension that does nothing, with the given manifest fields. */
export function registerTestExtension(
  extensionName: string,
  fields: Partial<AnyExtensionManifest> = {},
): void {
  registerExtension({ extensionName, entryPoint: ExtensionBase, modes: ['AR', 'REMOTE'], ...fields });
}
