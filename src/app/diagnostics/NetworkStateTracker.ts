import { Tracker } from './Tracker';

/** By the number of the actor. */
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

/**
 * What the live scene sends and receives. Whoever runs one hands `emitter` to its sync handler as the emitter
 * for debugging.
 */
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
