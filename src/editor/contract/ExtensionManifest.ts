import type { ComponentType } from 'react';
import type { AssetLib } from '#/runtime';
import type { Extension } from './mountExtension';

/** Describes an extension to the editor. */
export interface ExtensionManifest<E extends Extension = Extension> {
  /** Unique and lower case: the registry key and the focus value. */
  extensionName: string;
  /** The label in the picker. Defaults to `extensionName`. */
  uiName?: string;
  entryPoint: new () => E;
  /** The panel, shown while the extension has the focus and re-rendered on every `setState`. */
  uiComponent?: ComponentType<{ extension: E }>;
  /** A tutorial is offered only if both its image URL and its header are given. */
  tutorialImageSource?: string;
  tutorialHeader?: string;
  /** The views that the extension loads in. */
  modes: readonly ('AR' | 'REMOTE' | 'VR')[];
  /** Takes the focus when the editor opens in View. */
  autoFocusOnLoad?: boolean;
  /** Keeps object selection enabled while the extension has the focus in Edit. */
  canSelectObjects?: boolean;
  /** Loads only for users who may edit the space. */
  blockNonOwners?: boolean;
  showAvatarButton?: boolean;
  /** Its materials are added to the editor's asset library. */
  assetLib?: AssetLib;
}

/** The manifest of any extension class: the pairing of `entryPoint` and `uiComponent` is checked where it is declared. */
export type AnyExtensionManifest = Omit<ExtensionManifest, 'uiComponent'> & {
  uiComponent?: unknown;
};
