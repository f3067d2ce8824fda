import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import type { SimMessage } from '../simulation/SimMessage';
import type { Simulator } from '../simulation/Simulator';
import type { NetworkTransport } from './NetworkTransport';

/** The outcome of a checkpoint. These strings are passed on to the host app. */
export type CheckpointResult = 'saved' | 'skipped' | 'failed';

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
  enableCheckpointing(isEnabled: boolean): void;
  /** After a successful join, lets this device write checkpoints even if it did not join as the master. */
  allowCheckpoints(): void;
  /**
   * Subscribes to the permanent loss of the room connection; the listener runs at once if it is already lost.
   * Checkpoints continue afterwards. Returns an unsubscribe function.
   */
  onConnectionLost(listener: () => void): () => void;
  /** Saves the scene if a checkpoint is due or forced. Never rejects. */
  maybeCheckpoint(force: boolean): Promise<CheckpointResult>;
  /** -1 when not in a room. */
  myActorNumber(): ActorNumber;
}
