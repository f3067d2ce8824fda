import {
  BoxGeometryComponent,
  type Component,
  type Entity,
  GLTFModelComponent,
  MaterialComponent,
  type Scene,
  SphereGeometryComponent,
  TextGeometryComponent,
  TransformComponent,
  VisibleComponent,
} from '#/runtime';

/** These stay on a pooled entity, so that the view keeps their render objects. */
const RETAINED_COMPONENTS: ReadonlySet<string> = new Set(
  [
    TransformComponent,
    VisibleComponent,
    GLTFModelComponent,
    BoxGeometryComponent,
    SphereGeometryComponent,
    MaterialComponent,
    TextGeometryComponent,
  ].map(({ className }) => className),
);

/** Recycles the entities of levels by group. A pooled entity stays in the scene, hidden. */
export class EntityCache {
  private readonly pools = new Map<string, Entity[]>();
  private readonly records = new WeakMap<Entity, { isCached: boolean; groupID: string }>();

  constructor(private readonly scene: Scene) {}

  createOrGetExistingEntity(groupID: string): Entity {
    const pool = this.pool(groupID);
    let entity = pool.pop();
    // Other extensions remove entities too: a room reset takes every 3D text.
    while (entity && !entity.tryGetScene()) entity = pool.pop();
    entity ??= this.scene.createEntity();
    this.records.set(entity, { isCached: false, groupID });
    return entity;
  }

  /** Fields that `state` omits keep what the entity's previous user left in them. */
  attachComponentOrSetState<C extends Component>(
    entity: Entity,
    type: { readonly className: string } & (new (state: never) => C),
    state: Partial<C['_state']> = {},
  ): void {
    const component = entity.tryGet(type);
    if (component) Object.assign(component.getMutableState(), state);
    else entity.attach(new type(state as never));
  }

  addEntityAndChildrenToCache(entity: Entity): void {
    entity
      .tryGet(TransformComponent)
      ?.forEachChild((child) => this.addEntityAndChildrenToCache(child.entity()));
    const record = this.records.get(entity);
    if (!record || record.isCached) return;
    record.isCached = true;
    for (const className of Object.keys(entity.components())) {
      if (!RETAINED_COMPONENTS.has(className)) entity.tryDetachComponentByName(className);
    }
    this.pool(record.groupID).push(entity);
    entity.tryGet(VisibleComponent)?.setVisible(false);
  }

  private pool(groupID: string): Entity[] {
    const pool = this.pools.get(groupID) ?? [];
    this.pools.set(groupID, pool);
    return pool;
  }
}
