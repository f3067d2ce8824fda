import type { Scene } from '#/runtime';
import type { AnyExtensionManifest, ExtensionManifest } from '../contract/ExtensionManifest';

// The editor cannot import its extensions, so `installExtensions()` fills this registry.

const manifests = new Map<string, ExtensionManifest>();
let isBallGamePublished: (scene: Scene) => boolean = () => false;

/** Adds an extension to the registry, replacing one of the same name. */
export function registerExtension(manifest: AnyExtensionManifest): void {
  manifests.set(manifest.extensionName, manifest as ExtensionManifest);
}

/** Returns the registered names in registration order. */
export function getRegisteredExtensions(): string[] {
  return [...manifests.keys()];
}

/** Resolves to the manifest registered under `name`. */
export async function loadExtension(name: string): Promise<ExtensionManifest> {
  const manifest = manifests.get(name);
  if (!manifest) throw new Error(`Unknown extension ${name}!`);
  return manifest;
}

/** Supplies the test behind `shouldAutofocusBriskoExtension`. */
export function setBriskoAutofocusTest(test: (scene: Scene) => boolean): void {
  isBallGamePublished = test;
}

/** Returns true if the scene holds a published ball game, which then takes the focus on load. */
export function shouldAutofocusBriskoExtension(scene: Scene): boolean {
  return isBallGamePublished(scene);
}
