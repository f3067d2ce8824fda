import { Tracker } from './Tracker';

/** Keyed by actor number. */
type PerActor<T> = ReadonlyMap<number, T>;

interface SyncEvents {
  bufferedSyncs: PerActor<number>;
  lastAppliedSync: PerActor<string>;
  lastSentSync: string;
}

interface SyncState extends SyncEvents {
  lastAppliedSyncTime: Date;
  lastSentSyncTime: Date;
}

/** The sync traffic of the live scene. Pass `emitter` to the simulator's `setDebugEmitter`. */
export const NetworkStateTracker = new Tracker<SyncState, SyncEvents>({
  bufferedSyncs: new Map(),
  lastAppliedSync: new Map(),
  lastAppliedSyncTime: new Date(),
  lastSentSync: '',
  lastSentSyncTime: new Date(),
});

const { emitter } = NetworkStateTracker;
emitter.on('bufferedSyncs', (bufferedSyncs) => NetworkStateTracker.setState({ bufferedSyncs }));
emitter.on('lastAppliedSync', (lastAppliedSync) =>
  NetworkStateTracker.setState({ lastAppliedSync, lastAppliedSyncTime: new Date() }),
);
emitter.on('lastSentSync', (lastSentSync) =>
  NetworkStateTracker.setState({ lastSentSync, lastSentSyncTime: new Date() }),
);
