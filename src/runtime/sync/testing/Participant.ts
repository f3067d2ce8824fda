import type { Entity } from '../../scene/Entity';
import { Scene } from '../../scene/Scene';
import { JsonSerializer } from '../../scene/serializer/JsonSerializer';
import { SerializerVersions } from '../../scene/serializer/SerializerVersions';
import type { Transform } from '../../scene/Transform';
import { TransformComponent } from '../../scene/TransformComponent';
import { PersistenceType } from '../../scene/types';
import { LayerSimulator } from '../../simulation/LayerSimulator';
import { createLayerSettings } from '../../space/layerSettings';
import type { KeyValueStore } from '../KeyValueStore';
import { DummyMasterAllocator } from '../MasterAllocator';
import type { NetworkTransport } from '../NetworkTransport';
import { RealtimeSynchronizer } from '../RealtimeSynchronizer';
import { SceneStore } from '../SceneStore';
import type { CheckpointResult } from '../Synchronizer';

const REQUEST_OWNERSHIP = 'LAYER_SIMULATOR_REQUEST_ENTITY_OWNERSHIP';

/** A device in a room, driven frame by frame, with the editor's handlers for entity actions. */
export class Participant {
  readonly synchronizer: RealtimeSynchronizer;
  private layerSimulator: LayerSimulator | null = null;

  constructor(
    readonly transport: NetworkTransport,
    kvs: KeyValueStore,
    checkpointThrottleMs = -1,
    readonly scene = new Scene(),
  ) {
    const settings = createLayerSettings({ canEdit: true });
    const allocator = new DummyMasterAllocator();
    this.synchronizer = new RealtimeSynchronizer(
      allocator,
      transport,
      kvs,
      scene,
      settings,
      checkpointThrottleMs,
    );
  }

  async join(room: string): Promise<this> {
    await this.synchronizer.setup(room);
    const simulator = new LayerSimulator(this.synchronizer);
    this.layerSimulator = simulator;
    const on = <Payload>(action: string, handle: (payload: Payload, from: number) => unknown) =>
      simulator.on<string, Payload>(action, (_scene, _constants, { from }, payload) => handle(payload, from));
    on<number>(REQUEST_OWNERSHIP, (id, from) => {
      const entity = this.scene.tryGetEntityByID(id);
      if (entity) entity._owner = from;
    });
    on<{ id: number; transform: Transform }>('SET_ENTITY_TRANSFORM', ({ id, transform }) =>
      this.scene.tryGetEntityByID(id)?.transform().getMutableState().transform.copy(transform),
    );
    on<{ entityID: number }>('REQUEST_DELETE', ({ entityID }) => this.scene.tryRemoveEntityByID(entityID));
    return this;
  }

  /** Saves and leaves, like the editor when it unmounts. */
  async leave(): Promise<CheckpointResult> {
    const saving = this.simulator.postUpdate(true);
    this.simulator.destroy();
    const result = await saving;
    await this.synchronizer.destroy();
    return result;
  }

  /** Adds a shared entity that belongs to the scene. */
  place(name: string, persistence: PersistenceType = PersistenceType.Scene): Entity {
    return this.scene.createEntity({ name, persistence }).attachSynced(new TransformComponent());
  }

  /** Takes ownership of an entity and returns this device's instance of it. */
  take(id: number): Entity {
    const entity = this.scene.getEntityByID(id);
    if (entity.owner() !== this.scene._actorNumber) this.simulator.emit<string>(REQUEST_OWNERSHIP, id);
    return entity;
  }

  names(): string[] {
    return Array.from(this.scene._entities.values(), (entity) => entity.name()).sort();
  }

  get simulator(): LayerSimulator {
    if (!this.layerSimulator) throw new Error('Not in a room yet');
    return this.layerSimulator;
  }

  frame(): void {
    this.simulator.fixedUpdate();
    this.simulator.update();
    this.simulator.postUpdate(false);
    this.scene.clean();
  }

  /** All entities with their stored components, independent of order. */
  snapshot(): Record<string, unknown> {
    return snapshotOf(this.scene);
  }
}

export async function readStoredScene(kvs: KeyValueStore, room: string): Promise<Scene> {
  const scene = new Scene();
  await new SceneStore(kvs).getScene(room, scene);
  return scene;
}

export function snapshotOf(scene: Scene, include = (_entity: Entity) => true): Record<string, unknown> {
  const entities: Record<string, unknown> = {};
  scene.forEachEntity((entity) => {
    if (!include(entity)) return;
    const serializer = new JsonSerializer(SerializerVersions.current);
    serializer.serializeNonPrimitive('entity', entity);
    entities[entity.id()] = JSON.parse(serializer.encode()).data.entity;
  });
  return entities;
}
