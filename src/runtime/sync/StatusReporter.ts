import { Emitter } from '#/platform/events/Emitter';
import type { CheckpointResult, RoomStatus } from './Synchronizer';

/** Reports the state of the connection, and failed saves, to the user interface. */
export class StatusReporter {
  private connection: Exclude<RoomStatus, 'unsaved'> = 'live';
  private hasFailedToSave = false;
  private readonly emitter = new Emitter<{ status: [RoomStatus] }>();

  /** Also calls the listener at once. Returns an unsubscribe function. */
  subscribe(listener: (status: RoomStatus) => void): () => void {
    const unsubscribe = this.emitter.on('status', listener);
    listener(this.status());
    return unsubscribe;
  }

  setConnection(connection: Exclude<RoomStatus, 'unsaved'>): void {
    this.connection = connection;
    this.emitter.emit('status', this.status());
  }

  recordSave(result: CheckpointResult): void {
    const hasFailed = result === 'failed';
    if (result === 'skipped' || hasFailed === this.hasFailedToSave) return;
    this.hasFailedToSave = hasFailed;
    this.emitter.emit('status', this.status());
  }

  private status(): RoomStatus {
    const { connection } = this;
    const mayEdit = connection === 'live' || connection === 'reconnecting';
    return this.hasFailedToSave && mayEdit ? 'unsaved' : connection;
  }
}
