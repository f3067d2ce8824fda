import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';
import { segment } from '#/platform/vendors/segment';
import type { Segment } from '#/platform/vendors/segment/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { AppConfig } from '../config/stackenv';
import { FlagsContext } from '../flags/FlagsContext';

const log = new ChannelLogger('Segment');
const OPTIONS = { recordScreenViews: true, trackAppLifecycleEvents: true };
const noop = async () => {};

/** The no-op client used outside the container. @public */
export const SegmentAnalyitcsContextInitialValue: Segment = {
  setup: noop,
  identify: noop,
  track: noop,
  screen: noop,
  group: noop,
  alias: noop,
  reset: noop,
  disable: noop,
  enable: noop,
};

export const SegmentAnalyticsContext = createContext(SegmentAnalyitcsContextInitialValue);

interface Props {
  analytics: Segment;
  enableSegmentAnalytics?: boolean;
  children?: ReactNode;
}

/** Provides the client, and initializes it once the flag is on. @public */
export function SegmentAnalyticsContextContainerWithContextProps({
  analytics,
  enableSegmentAnalytics = false,
  children,
}: Props) {
  const isSetUp = useRef(false);
  useEffect(() => {
    if (!enableSegmentAnalytics || isSetUp.current) return;
    isSetUp.current = true;
    const setUp = async () => analytics.setup(AppConfig.SEGMENT_ANALYTICS_KEY ?? '', OPTIONS);
    setUp().catch((error) => {
      isSetUp.current = false;
      log.error('Segment Analytics setup error', error);
    });
  }, [analytics, enableSegmentAnalytics]);
  return <SegmentAnalyticsContext value={analytics}>{children}</SegmentAnalyticsContext>;
}

export function SegmentAnalyticsContextContainer({ children }: { children?: ReactNode }) {
  const { enableSegmentAnalytics } = useContext(FlagsContext).settings;
  return (
    <SegmentAnalyticsContextContainerWithContextProps
      analytics={segment}
      enableSegmentAnalytics={enableSegmentAnalytics}
    >
      {children}
    </SegmentAnalyticsContextContainerWithContextProps>
  );
}
