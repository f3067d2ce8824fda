import type { Scene } from '../scene/Scene';
import { Constants } from '../simulation/Constants';
import type { LayerSettings } from '../space/layerSettings';
import { Checkpoints } from './Checkpoints';
import { fetchScene } from './fetchScene';
import type { KeyValueStore } from './KeyValueStore';
import { SceneStore } from './SceneStore';
import type { CheckpointResult, Synchronizer } from './Synchronizer';

/** Persists a scene without sharing it with a room. */
export class StandaloneSynchronizer implements Synchronizer {
  private readonly store: SceneStore;
  private readonly checkpoints: Checkpoints;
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

  onStatusChange(): () => void {
    return () => {};
  }

  maybeCheckpoint(force: boolean): Promise<CheckpointResult> {
    return this.checkpoints.maybeCheckpoint(force);
  }

  myActorNumber(): number {
    return -1;
  }
}
