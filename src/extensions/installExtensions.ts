import type { AnyExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { registerExtension } from '#/editor/manager/extensionRegistry';
import { type ComponentClass, registerComponents } from '#/runtime';

/** Each manifest with the component classes that the extension defines, in registry order. */
const EXTENSIONS: [manifest: AnyExtensionManifest, components?: readonly ComponentClass[]][] = [
  // Notes
  // Crop
  // Objects
  // Paint
  // Basketball
  // 3D text
  // Filter
  // Trailers
  // Ball game
];

/**
 * Registers all extensions and their component classes. Call it before any scene is read: a stored scene with one
 * unknown class is refused as a whole. Calling it again is harmless.
 */
export function installExtensions(): void {
  for (const [manifest, components] of EXTENSIONS) {
    registerExtension(manifest);
    registerComponents(components);
  }
}
