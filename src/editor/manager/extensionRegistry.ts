import type { Scene } from '#/runtime';
import type { AnyExtensionManifest, ExtensionManifest } from '../contract/ExtensionManifest';

// The editor cannot import its extensions, so `installExtensions()` fills this registry.

const loaders = new Map<string, () => Promise<AnyExtensionManifest>>();
let isBallGamePublished: (scene: Scene) => boolean = () => false;

/** Adds an extension to the registry, replacing one of the same name. */
export function registerExtension(manifest: AnyExtensionManifest): void {
  registerLazyExtension(manifest.extensionName, async () => manifest);
}

/** Registers an extension whose code is loaded on demand. It must not define component classes. */
export function registerLazyExtension(name: string, load: () => Promise<AnyExtensionManifest>): void {
  loaders.set(name, load);
}

/** Resolves to the manifest registered under `name`. */
export async function loadExtension(name: string): Promise<ExtensionManifest> {
  const load = loaders.get(name);
  if (!load) throw new Error(`Unknown extension ${name}!`);
  return (await load()) as ExtensionManifest;
}

/** Sets the predicate behind `shouldAutofocusBriskoExtension`. */
export function setBriskoAutofocusTest(test: (scene: Scene) => boolean): void {
  isBallGamePublished = test;
}

/** Returns true if the scene holds a published ball game, which then takes the focus on load. */
export function shouldAutofocusBriskoExtension(scene: Scene): boolean {
  return isBallGamePublished(scene);
}
