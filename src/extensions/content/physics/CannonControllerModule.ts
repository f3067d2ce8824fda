import { Emitter } from '#/platform/events/Emitter';
import { type Entity, type InputEmitter, LifecycleInputs, type Scene } from '#/runtime';
import { CannonComponent } from './CannonComponent';
import { CannonContacts } from './CannonContacts';
import { CannonWorldComponent, type WorldSettings } from './CannonWorldComponent';
import { Vec3 } from './engineTypes';
import { type CannonWorldState, stepWorld, updateScene, updateWorld } from './world';

export const DEFAULT_GRAVITY = new Vec3(0, -9.82, 0);

export type PhysicsOptions = Partial<Omit<WorldSettings, 'lastContacts'>>;

type Contact = [a: Entity, b: Entity];

/** Runs rigid-body physics for the entities that have a `CannonComponent`. */
export class CannonControllerModule {
  /** Reports each pair twice, once in each order, after the scene has received the step's poses. */
  readonly emitter = new Emitter<{ CONTACT_BEGIN: Contact; CONTACT_END: Contact }>();

  private contacts = CannonContacts.NONE;
  private readonly changedBodies = new Set<number>();

  /** Steps the world on every fixed update, for the life of the layer. */
  mount(inputEmitter: InputEmitter, scene: Scene, options: PhysicsOptions = {}): void {
    const { gravity = DEFAULT_GRAVITY, materialNames = [], contactMaterials = [] } = options;
    const { worldState } = new CannonWorldComponent({
      lastContacts: [],
      materialNames,
      contactMaterials,
      gravity,
    });
    inputEmitter.on(LifecycleInputs.FIXED_UPDATE, ({ deltaTime }) => this.step(worldState, scene, deltaTime));
  }

  private step(state: CannonWorldState, scene: Scene, seconds: number): void {
    if (state.world.bodies.length === 0 && scene.componentCount(CannonComponent) === 0) return;
    updateWorld(state, scene);
    const before = this.contacts;
    this.contacts = stepWorld(state.world, seconds);
    updateScene(scene);
    if (this.contacts !== before) this.reportChanges(scene, before, this.contacts);
  }

  private reportChanges(scene: Scene, before: CannonContacts, now: CannonContacts): void {
    const { changedBodies } = this;
    now.collectBodiesMissingFrom(before, changedBodies);
    before.collectBodiesMissingFrom(now, changedBodies);
    if (changedBodies.size === 0) return;
    const entities: Entity[] = [];
    scene.forEachWithComponent(CannonComponent, (entity, { body }) => {
      if (changedBodies.has(body.id)) entities.push(entity);
    });
    changedBodies.clear();

    for (const a of entities) {
      for (const b of entities) {
        const isTouching = now.get(a, b);
        if (isTouching === before.get(a, b)) continue;
        this.emitter.emit(isTouching ? 'CONTACT_BEGIN' : 'CONTACT_END', a, b);
      }
    }
  }
}
