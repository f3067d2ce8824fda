import type { ActionHandler, LocalLayerSimulator, SpaceCtx } from '#/runtime';
import { ObjectSelectionActions, type RequestDeletePayload } from './events';
import type { ObjectSelectionAdapter } from './ObjectSelectionAdapter';

/** Registers the handlers that delete a selected entity on every device in the room. */
export function registerObjectSelectionActionHandlers(
  simulator: Pick<LocalLayerSimulator, 'on' | 'myActorNumber'>,
  space: Pick<SpaceCtx, 'makeRepublishable'>,
  adapters: readonly ObjectSelectionAdapter[],
): void {
  const onRequestDelete: ActionHandler<RequestDeletePayload> = (
    scene,
    _constants,
    { from },
    { entityID },
  ) => {
    const isRemoved = scene.tryRemoveEntityByID(entityID);
    if (isRemoved && from === simulator.myActorNumber()) space.makeRepublishable();
    for (const adapter of adapters) {
      // Reading the selection clears it once its entity has left the scene.
      if (adapter.getSelection()?.id() === entityID) adapter.setSelection(null);
    }
  };
  simulator.on(ObjectSelectionActions.REQUEST_DELETE, onRequestDelete);
}
