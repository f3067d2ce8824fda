interface PinpointEvent {
  name: string;
  /** The service accepts only strings. */
  attributes: Record<string, string>;
  metrics?: Record<string, number>;
}

/** A device's user and push channel. */
interface PinpointEndpoint {
  channelType: string;
  userId: string;
  userAttributes: Record<string, string[]>;
  optOut: 'NONE' | 'ALL';
}

interface PinpointOptions {
  disabled: boolean;
  autoSessionRecord: boolean;
  appId: string;
  region: string;
  endpoint: PinpointEndpoint;
}

export interface Pinpoint {
  configure(options: PinpointOptions): void;
  record(event: PinpointEvent): Promise<void>;
  /** Sets the push address; `immediate` sends the configured endpoint right away. */
  updateEndpoint(update: { address: string } | { immediate: true }): Promise<void>;
  configurePush(options: { appId: string; region: string; requestIOSPermissions: boolean }): void;
}
