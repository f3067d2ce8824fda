import { addStudioComponent } from '#/host/platform/studio/StudioComponentRegistry';
import { Component, registryInstance } from '#/runtime';

/** A bit mask of the editor modes in which selecting an entity focuses its extension. */
export const ExtensionFocusFilters = { All: -1, None: 0, Edit: 1, Play: 2 } as const;

interface FocusState {
  extensionName: string;
  mode: number;
}

/** Focuses the named extension when this entity is selected. */
export class ExtensionFocusComponent extends Component<FocusState> {
  static readonly className = 'ExtensionFocusComponent';

  constructor(state: Partial<FocusState> = {}) {
    super({ ...state } as FocusState);
  }
}

registryInstance.register(
  ExtensionFocusComponent,
  (serializer, component) => {
    const { extensionName = '', mode = ExtensionFocusFilters.None } = component.state();
    serializer.serializeString('extensionName', extensionName);
    serializer.serializeNumber('mode', mode);
  },
  (deserializer) =>
    new ExtensionFocusComponent({
      extensionName: deserializer.deserializeString('extensionName'),
      mode: deserializer.deserializeNumber('mode'),
    }),
);

addStudioComponent(ExtensionFocusComponent);
