import type { Scene } from '../scene/Scene';
import { createLayerSettings, type LayerSettings } from '../space/layerSettings';
import { DummyKvs } from './DummyKvs';
import type { KeyValueStore } from './KeyValueStore';
import type { MasterAllocator } from './MasterAllocator';
import { MasterProtocols } from './NetworkTransport';
import { RealtimeSynchronizer } from './RealtimeSynchronizer';
import { StandaloneSynchronizer } from './StandaloneSynchronizer';
import type { Synchronizer } from './Synchronizer';

export const SynchronizerTypes = {
  RealtimeMaster: 'RealtimeMaster',
  RealtimeNotMaster: 'RealtimeNotMaster',
  RealtimeAutomatic: 'RealtimeAutomatic',
  Standalone: 'Standalone',
  None: 'None',
} as const;
export type SynchronizerType = keyof typeof SynchronizerTypes;

/** Creates a layer's synchronizer. Call `setup` with the room name next. */
export function getSynchronizer(
  type: SynchronizerType,
  masterAllocator: MasterAllocator,
  scene: Scene,
  kvs: KeyValueStore = new DummyKvs(),
  layerSettings: LayerSettings = createLayerSettings(),
): Synchronizer | null {
  const { Master, NotMaster, Automatic } = MasterProtocols;
  switch (type) {
    case 'RealtimeMaster':
      return RealtimeSynchronizer.create(Master, masterAllocator, kvs, scene, layerSettings);
    case 'RealtimeNotMaster':
      return RealtimeSynchronizer.create(NotMaster, masterAllocator, kvs, scene, layerSettings);
    case 'RealtimeAutomatic':
      return RealtimeSynchronizer.create(Automatic, masterAllocator, kvs, scene, layerSettings);
    case 'Standalone':
      return new StandaloneSynchronizer(scene, kvs, layerSettings);
    case 'None':
      return null;
    default:
      throw new Error(`Invalid synchronizer type requested: ${type}`);
  }
}
