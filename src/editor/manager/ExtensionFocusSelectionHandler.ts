import { type HoverPayload, SelectionEvents, type SelectionPayload } from '#/host/selection/events';
import type { ObjectSelectionAdapter } from '#/host/selection/ObjectSelectionAdapter';
import type { NimbrelAPI } from '#/runtime';
import { ExtensionFocusComponent, ExtensionFocusFilters } from '../contract/ExtensionFocusComponent';
import { ExtensionModes } from '../contract/ExtensionModes';
import { ExtensionLifecycleEvents } from './ExtensionLifecycleEvents';
import type { ExtensionManager } from './ExtensionManager';

/** The cursor over an entity whose selection focuses an extension. */
export const EXTENSION_FOCUSABLE_CURSOR = 'alias';

/** While no extension is focused, focuses the one that the selected entity names. */
export class ExtensionFocusSelectionHandler {
  constructor(
    selection: ObjectSelectionAdapter,
    private readonly manager: ExtensionManager,
    private readonly api: Pick<NimbrelAPI, 'viewUtils'>,
  ) {
    selection.on(SelectionEvents.HOVER_ENTITY_CHANGED, this.onHover);
    selection.on(SelectionEvents.SELECTED_ENTITY_CHANGED, this.onSelect);
    manager.on(ExtensionLifecycleEvents.Focus, () => api.viewUtils.setCursor('default'));
  }

  private readonly onSelect = ({ selectedEntity }: SelectionPayload): void => {
    const { manager } = this;
    if (manager.focus()) return;
    const target = selectedEntity?.tryGet(ExtensionFocusComponent)?.state();
    if (target && target.mode & ExtensionFocusFilters[manager.mode()]) {
      manager.setFocus(target.extensionName, selectedEntity);
    }
  };

  private readonly onHover = ({ hoverEntity }: HoverPayload): void => {
    if (this.manager.focus()) return;
    const { viewUtils } = this.api;
    if (hoverEntity?.has(ExtensionFocusComponent)) viewUtils.setCursor(EXTENSION_FOCUSABLE_CURSOR);
    // In Edit, object manipulation chooses the cursor.
    else if (this.manager.mode() === ExtensionModes.Play) viewUtils.setCursor('default');
  };
}
