import type { ActionHandler, LocalLayerSimulator, SpaceCtx } from '#/runtime';
import { ObjectSelectionActions, type RequestDeletePayload } from './events';
import type { ObjectSelectionAdapter } from './ObjectSelectionAdapter';

/** Lets every device of the room remove what one of them has selected. */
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
      // To ask is enough for a handler whose selection has left the scene.
      if (adapter.getSelection()?.id() === entityID) adapter.setSelection(null);
    }
  };
  simulator.on(ObjectSelectionActions.REQUEST_DELETE, onRequestDelete);
}
