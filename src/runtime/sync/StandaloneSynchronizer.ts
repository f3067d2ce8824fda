import type { Scene } from '../scene/Scene';
import { Constants } from '../simulation/Constants';
import type { LayerSettings } from '../space/layerSettings';
import { Checkpoints } from './Checkpoints';
import { fetchScene } from './fetchScene';
import type { KeyValueStore } from './KeyValueStore';
import { SceneStore } from './SceneStore';
import { StatusReporter } from './StatusReporter';
import type { CheckpointResult, StatusListener, Synchronizer } from './Synchronizer';

/** Persists a scene without sharing it with a room. */
export class StandaloneSynchronizer implements Synchronizer {
  private readonly store: SceneStore;
  private readonly checkpoints: Checkpoints;
  private readonly status = new StatusReporter();
  private room = '';

  constructor(
    private readonly scene: Scene,
    kvs: KeyValueStore,
    layerSettings: LayerSettings,
  ) {
    this.store = new SceneStore(kvs);
    this.checkpoints = new Checkpoints(scene, layerSettings, Constants.checkpointThrottle_ms, async () => {
      const revision = scene._persistentRevision;
      await this.store.saveScene(this.room, scene);
      return revision;
    });
  }

  async setup(room: string): Promise<void> {
    this.room = room;
    await fetchScene(this.store, room, this.scene);
    this.checkpoints.isSceneFetched = true;
  }

  async destroy(): Promise<void> {}

  getScene(): Scene {
    return this.scene;
  }

  getNetworkTransport(): null {
    return null;
  }

  sendMessages(): void {}

  emitReceivedMessages(): void {}

  enableCheckpointing(isEnabled: boolean): void {
    this.checkpoints.isEnabled = isEnabled;
  }

  allowCheckpoints(): void {}

  onStatusChange(listener: StatusListener): () => void {
    return this.status.subscribe(listener);
  }

  async maybeCheckpoint(force: boolean): Promise<CheckpointResult> {
    const result = await this.checkpoints.maybeCheckpoint(force);
    this.status.recordSave(result);
    return result;
  }

  myActorNumber(): number {
    return -1;
  }
}
