export interface PushService {
  /** The number by which the push service knows the sender. */
  senderID: string;
  /** Where the local service sends notifications by hand. */
  url: string;
}

/** A notification that a user opened. */
export interface OpenedNotification {
  /** Where it leads, as the sender wrote it. */
  deepLink?: string;
  tapped: boolean;
  /** The app was in use when it came. */
  foreground: boolean;
  /** Tells the system that the app has done with it, without new data. */
  finish(): void;
}

export interface Push {
  /**
   * Subscribes to opened notifications, including the launch notification (once per run). Does not request
   * permission. Returns an unsubscribe function.
   */
  listen(service: PushService, onOpened: (notification: OpenedNotification) => void): () => void;
  /** Names the application that notifications come from. */
  register(application: { appId: string; region: string }): Promise<void>;
}
