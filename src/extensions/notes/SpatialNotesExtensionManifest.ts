import { assetUrl } from '#/core/config/assetUrl';
import type { ExtensionManifest } from '#/editor/contract/ExtensionManifest';
import { NOTES_EXTENSION_NAME } from './NotesConstants';
import { SpatialNotesExtension } from './SpatialNotesExtension';
import { BillboardComponent } from './scene/BillboardComponent';
import { SpatialNoteComponent } from './scene/SpatialNoteComponent';
import { SpatialNotesUI } from './ui/SpatialNotesUI';

/** @public */
export { SpatialNotesExtension, SpatialNotesUI };

export const SpatialNotesExtensionManifest: ExtensionManifest<SpatialNotesExtension> = {
  extensionName: NOTES_EXTENSION_NAME,
  uiName: 'notes',
  entryPoint: SpatialNotesExtension,
  uiComponent: SpatialNotesUI,
  tutorialImageSource: assetUrl('tutorials/tutorial_notes.png'),
  tutorialHeader: 'Notes',
  modes: ['AR', 'REMOTE'],
  autoFocusOnLoad: true,
};

export const NOTE_COMPONENTS = [BillboardComponent, SpatialNoteComponent];
