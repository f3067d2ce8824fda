import {
  type ActionHandler,
  type Entity,
  type EntityID,
  type LocalLayerSimulator,
  makeAction,
} from '#/runtime';

const REQUEST_OWNERSHIP = makeAction('LAYER_SIMULATOR_REQUEST_ENTITY_OWNERSHIP');

// Shared by all managers, so that a simulator accepts it only once.
const transferOwnership: ActionHandler<EntityID> = (scene, _constants, { from }, id) => {
  const entity = scene.tryGetEntityByID(id);
  if (entity) entity._owner = from;
};

/** Acquires ownership of entities from other devices: only an owner's changes are synchronized. */
export class OwnershipManager {
  constructor(private readonly simulator: LocalLayerSimulator) {
    simulator.on(REQUEST_OWNERSHIP, transferOwnership);
  }

  isOwnedByMe(entity: Entity | null | undefined): boolean {
    return Boolean(entity?.tryGetScene()) && entity?.owner() === this.simulator.myActorNumber();
  }

  /** This device owns the entity as soon as the call returns. Resolves to false for an entity outside a scene. */
  async requestOwnership(entity: Entity | null | undefined): Promise<boolean> {
    if (!entity?.tryGetScene()) return false;
    if (!this.isOwnedByMe(entity)) this.simulator.emit(REQUEST_OWNERSHIP, entity.id());
    return true;
  }

  requestOwnershipByID(id: EntityID | null | undefined): Promise<boolean> {
    return this.requestOwnership(this.simulator.getScene().tryGetEntityByID(id));
  }
}
