import { Emitter } from '#/platform/events/Emitter';
import { Tracker } from './Tracker';

/** Keyed by actor number. */
type PerActor<T> = ReadonlyMap<number, T>;

interface SyncState {
  bufferedSyncs: PerActor<number>;
  lastAppliedSync: PerActor<string>;
  lastAppliedSyncTime: Date;
  lastSentSync: string;
  lastSentSyncTime: Date;
}

interface SyncEvents {
  UPDATE: [];
  bufferedSyncs: [PerActor<number>];
  lastAppliedSync: [PerActor<string>];
  lastSentSync: [string];
}

class NetworkTracker extends Tracker<SyncState> {
  /** Pass this to the simulator's `setDebugEmitter`. */
  override readonly emitter = new Emitter<SyncEvents>();

  constructor() {
    super({
      bufferedSyncs: new Map(),
      lastAppliedSync: new Map(),
      lastAppliedSyncTime: new Date(),
      lastSentSync: '',
      lastSentSyncTime: new Date(),
    });
    const { emitter } = this;
    emitter.on('bufferedSyncs', (bufferedSyncs) => this.setState({ bufferedSyncs }));
    emitter.on('lastAppliedSync', (lastAppliedSync) =>
      this.setState({ lastAppliedSync, lastAppliedSyncTime: new Date() }),
    );
    emitter.on('lastSentSync', (lastSentSync) =>
      this.setState({ lastSentSync, lastSentSyncTime: new Date() }),
    );
  }
}

/** The sync traffic of the live scene. */
export const NetworkStateTracker = new NetworkTracker();
