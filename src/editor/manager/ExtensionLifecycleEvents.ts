import type { Entity } from '#/runtime';
import type { ExtensionMode } from '../contract/ExtensionModes';

export const ExtensionLifecycleEvents = { Focus: 'Focus', Mode: 'Mode' } as const;

export interface ExtensionLifecycleListeners {
  /** The name is empty when no extension has the focus. The entity is the one whose selection caused it. */
  Focus: (name: string, entity?: Entity | null) => void;
  Mode: (oldMode: ExtensionMode, newMode: ExtensionMode) => void;
}
