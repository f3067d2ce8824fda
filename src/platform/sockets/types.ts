export interface Socket {
  /** Does nothing once the connection is closed. */
  send(text: string): void;
  close(): void;
}

export interface SocketListener {
  onText(text: string): void;
  /** The other side has closed the connection, or it was lost. */
  onClose(): void;
}

/** WebSocket connections carrying string messages. */
export interface Sockets {
  /** Resolves when the connection stands, and rejects when there is none to be had. */
  open(url: string, listener: SocketListener): Promise<Socket>;
}
