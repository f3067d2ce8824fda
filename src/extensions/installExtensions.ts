import type { AnyExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { registerExtension, setBriskoAutofocusTest } from '#/editor/manager/extensionRegistry';
import { type ComponentClass, registerComponents } from '#/runtime';
import { BriskoExtensionManifest } from './ball_game/BriskoExtensionManifest';
import { BALL_GAME_COMPONENTS } from './ball_game/components';
import { shouldAutofocusBriskoExtension } from './ball_game/edit/publishing';
import { BasketballExtensionManifest } from './content/basketball/BasketballExtensionManifest';
import { BASKETBALL_COMPONENTS } from './content/basketball/components';
import { GLTFPlacerComponent } from './content/gltf_placer/GLTFPlacerComponent';
import { GLTFPlacerManifest } from './content/gltf_placer/GLTFPlacerManifest';
import { PaintExtensionManifest } from './content/paint/PaintExtensionManifest';
import { TextExtensionManifest } from './content/text/TextExtensionManifest';
import { NOTE_COMPONENTS, SpatialNotesExtensionManifest } from './notes/SpatialNotesExtensionManifest';
import { FilterExtensionManifest } from './space_edit/filter/FilterExtensionManifest';
import { MeshCropExtensionManifest } from './space_edit/mesh_crop/MeshCropExtensionManifest';
import { TrailersExtensionManifest } from './space_edit/trailers/TrailersExtensionManifest';

/** Each manifest with the component classes that the extension defines, in registry order. */
export const EXTENSIONS: [manifest: AnyExtensionManifest, components?: readonly ComponentClass[]][] = [
  [SpatialNotesExtensionManifest, NOTE_COMPONENTS],
  [MeshCropExtensionManifest],
  [GLTFPlacerManifest, [GLTFPlacerComponent]],
  [PaintExtensionManifest],
  [BasketballExtensionManifest, BASKETBALL_COMPONENTS],
  [TextExtensionManifest],
  [FilterExtensionManifest],
  [TrailersExtensionManifest],
  [BriskoExtensionManifest, BALL_GAME_COMPONENTS],
];

/**
 * Registers all extensions and their component classes. Call it before any scene is read: a stored scene with one
 * unknown class is rejected as a whole. Calling it again is harmless.
 */
export function installExtensions(): void {
  for (const [manifest, components] of EXTENSIONS) {
    registerExtension(manifest);
    registerComponents(components);
  }
  setBriskoAutofocusTest(shouldAutofocusBriskoExtension);
}
