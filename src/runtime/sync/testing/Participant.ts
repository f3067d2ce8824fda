import { Scene } from '../../scene/Scene';
import { JsonSerializer } from '../../scene/serializer/JsonSerializer';
import { SerializerVersions } from '../../scene/serializer/SerializerVersions';
import { LayerSimulator } from '../../simulation/LayerSimulator';
import { createLayerSettings } from '../../space/layerSettings';
import type { KeyValueStore } from '../KeyValueStore';
import { DummyMasterAllocator } from '../MasterAllocator';
import type { NetworkTransport } from '../NetworkTransport';
import { RealtimeSynchronizer } from '../RealtimeSynchronizer';

/** A device in a room, driven frame by frame. */
export class Participant {
  readonly scene = new Scene();
  readonly synchronizer: RealtimeSynchronizer;
  private layerSimulator: LayerSimulator | null = null;

  constructor(
    readonly transport: NetworkTransport,
    kvs: KeyValueStore,
    checkpointThrottleMs = -1,
  ) {
    const settings = createLayerSettings({ canEdit: true });
    const allocator = new DummyMasterAllocator();
    this.synchronizer = new RealtimeSynchronizer(
      allocator,
      transport,
      kvs,
      this.scene,
      settings,
      checkpointThrottleMs,
    );
  }

  async join(room: string): Promise<this> {
    await this.synchronizer.setup(room);
    this.layerSimulator = new LayerSimulator(this.synchronizer);
    return this;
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

  /** All entities with all that they have, whatever their order. */
  snapshot(): Record<string, unknown> {
    return snapshotOf(this.scene);
  }
}

export function snapshotOf(scene: Scene): Record<string, unknown> {
  const entities: Record<string, unknown> = {};
  scene.forEachEntity((entity) => {
    const serializer = new JsonSerializer(SerializerVersions.current);
    serializer.serializeNonPrimitive('entity', entity);
    entities[entity.id()] = JSON.parse(serializer.encode()).data.entity;
  });
  return entities;
}
