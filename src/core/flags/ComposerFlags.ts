import { makeFlag } from './makeFlag';

/** The extensions that `installExtensions()` registers, in its order. An unknown name fails the editor's mount. */
const DEFAULT_EXTENSIONS: string[] = [
  'spatial-notes',
  'mesh-crop',
  'gltf-placer',
  'paint',
  'basketball',
  'text',
  'filter',
  'trailers',
  'brisko',
];

/** Flags of the editor and its extensions. */
export const ComposerFlags = {
  /** Enables multiplayer: users in a space see each other and each other's edits. */
  useQuorvel: makeFlag(true),
  /** This device is the room's master, regardless of join order. */
  masterLayer: makeFlag(false),
  /** Changes are not saved. */
  editCopyMode: makeFlag(false),
  enableAtmospherics: makeFlag(true),
  /** The crop is written when the editor closes, not while it is open. */
  ignoreCropSavePolling: makeFlag(false),
  enableCameraModes: makeFlag(true),
  notesEnableReorder: makeFlag(true),
  enableNewAssets: makeFlag(false),
  enableCropCapturesToAssets: makeFlag(false),
  /** The extensions that the editor loads, separated by commas. */
  editorExtensions: makeFlag(DEFAULT_EXTENSIONS.join(',')),
};

export function getExtensionsList({ editorExtensions }: { editorExtensions: string }): string[] {
  const names = editorExtensions.split(',').map((name) => name.trim());
  return names.filter((name) => name);
}
