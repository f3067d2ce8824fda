export interface Socket {
  /** Does nothing once the connection is closed. */
  send(text: string): void;
  close(): void;
}

export interface SocketListener {
  onText(text: string): void;
  /** The peer closed the connection with the given code, or it was lost. */
  onClose(code?: number): void;
}

/** WebSocket connections carrying string messages. */
export interface Sockets {
  /** Resolves once connected; rejects if the connection fails. */
  open(url: string, listener: SocketListener): Promise<Socket>;
}
