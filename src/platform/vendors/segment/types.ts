interface SegmentOptions {
  recordScreenViews: boolean;
  trackAppLifecycleEvents: boolean;
}

type Properties = Record<string, unknown>;

/** Forwards analytics events to other services. */
export interface Segment {
  setup(writeKey: string, options: SegmentOptions): Promise<void>;
  identify(userId: string, traits?: Properties): Promise<void>;
  track(event: string, properties?: Properties): Promise<void>;
  screen(name: string, properties?: Properties): Promise<void>;
  group(groupId: string, traits?: Properties): Promise<void>;
  alias(userId: string): Promise<void>;
  reset(): Promise<void>;
  disable(): Promise<void>;
  enable(): Promise<void>;
}
