import type { Entity } from '#/runtime';
import type { ExtensionMode } from '../contract/ExtensionModes';

export const ExtensionLifecycleEvents = { Focus: 'Focus', Mode: 'Mode' } as const;

/** The arguments of the listeners. */
export interface ExtensionLifecycleEventMap {
  /** The name is empty when no extension has the focus. The entity is the one whose selection caused it. */
  Focus: [name: string, entity?: Entity | null];
  Mode: [oldMode: ExtensionMode, newMode: ExtensionMode];
}
