import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { SimMessage } from '../simulation/SimMessage';
import type { Simulator } from '../simulation/Simulator';
import type { NetworkTransport } from './NetworkTransport';

/** The outcome of a checkpoint. These strings are passed on to the host app. */
export type CheckpointResult = 'saved' | 'skipped' | 'failed';

/**
 * What the user should know about the room. A device that has lost it returns by itself; meanwhile it continues to edit
 * and to save. `unsaved`: the last save has failed. `readOnly`: the user has lost the right to edit. `closed`: or to be
 * there.
 */
export type RoomStatus = ConnectionStatus | 'unsaved';
export type ConnectionStatus = 'live' | 'reconnecting' | 'readOnly' | 'closed';
/** Also receives the status without regard to failed saves. */
export type StatusListener = (status: RoomStatus, connection: ConnectionStatus) => void;

/** Keeps a layer's scene in sync with storage and with the other devices in its room. */
export interface Synchronizer {
  /** Loads the scene of the named room. Rejects with a `FailedToJoinRoomError` if that fails. */
  setup(room: string): Promise<void>;
  destroy(): Promise<void>;
  getScene(): Scene;
  /** Null if there is no room. */
  getNetworkTransport(): NetworkTransport | null;
  /** Sends messages to the other devices in the room. */
  sendMessages(messages: readonly SimMessage[]): void;
  /** Passes the messages received since the last call to the simulator. */
  emitReceivedMessages(simulator: Simulator): void;
  /**
   * Called by the simulator once it is running. `catchUp` applies everything received and sends everything pending;
   * the synchronizer calls it before it copies the scene.
   */
  setCatchUp?(catchUp: () => void): void;
  /** The actors that have left since this device joined the room, including while it was loading the scene. */
  departedActors?(): Iterable<ActorNumber>;
  /**
   * Called when parts of another device's edits could not be read, because its version of the app is newer. This
   * device's saves must not delete them.
   */
  onSkippedEdits?(): void;
  enableCheckpointing(isEnabled: boolean): void;
  /** After a successful join, lets this device write checkpoints even if it did not join as the master. */
  allowCheckpoints(): void;
  /** Also calls the listener at once. Returns an unsubscribe function. */
  onStatusChange(listener: StatusListener): () => void;
  /** Saves the scene if a checkpoint is due or forced. Never rejects. */
  maybeCheckpoint(force: boolean): Promise<CheckpointResult>;
  /** -1 when not in a room. */
  myActorNumber(): ActorNumber;
}
