import { Emitter } from '#/platform/events/Emitter';
import type { CheckpointResult, ConnectionStatus, RoomStatus, StatusListener } from './Synchronizer';

/** Reports the state of the connection, and failed saves, to the user interface. */
export class StatusReporter {
  private connection: ConnectionStatus = 'live';
  private hasFailedToSave = false;
  private readonly emitter = new Emitter<{ status: Parameters<StatusListener> }>();

  /** Also calls the listener at once. Returns an unsubscribe function. */
  subscribe(listener: StatusListener): () => void {
    const unsubscribe = this.emitter.on('status', listener);
    listener(this.status(), this.connection);
    return unsubscribe;
  }

  setConnection(connection: ConnectionStatus): void {
    this.connection = connection;
    this.emitter.emit('status', this.status(), this.connection);
  }

  recordSave(result: CheckpointResult): void {
    const hasFailed = result === 'failed';
    if (result === 'skipped' || hasFailed === this.hasFailedToSave) return;
    this.hasFailedToSave = hasFailed;
    this.emitter.emit('status', this.status(), this.connection);
  }

  private status(): RoomStatus {
    const { connection } = this;
    const mayEdit = connection === 'live' || connection === 'reconnecting';
    return this.hasFailedToSave && mayEdit ? 'unsaved' : connection;
  }
}
