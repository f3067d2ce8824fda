interface PushService {
  /** The sender id at the push service. */
  senderID: string;
  /** The local service's notification event stream. */
  url: string;
}

/** A notification that a user opened. */
export interface OpenedNotification {
  /** The raw deep link. */
  deepLink?: string;
  tapped: boolean;
  /** It arrived while the app was in the foreground. */
  foreground: boolean;
  /** Tells the system that the notification was handled, with no new data. */
  finish(): void;
}

export interface Push {
  /**
   * Subscribes to opened notifications, including the launch notification (once per run). Does not request
   * permission. Returns an unsubscribe function.
   */
  listen(service: PushService, onOpened: (notification: OpenedNotification) => void): () => void;
  /** Registers the application that sends notifications. */
  register(application: { appId: string; region: string }): Promise<void>;
}
