import { useEffect, useState } from 'react';
import { performanceMonitor } from '#/platform/vendors/performance';
import { ChannelLogger } from '#/runtime/logging/log';
import type { Analytics } from '../types/Analytics';

const log = new ChannelLogger('Analytics');

export interface AnalyticsHelperProps {
  analytics: Analytics;
  eventName?: string;
  parameters?: Record<string, unknown>;
  screenName?: string;
  userProperty?: { name?: string; value?: string };
  /** "true" records a performance trace while mounted. */
  trace?: 'true';
}

/** Reports a screen view on mount. Later prop changes are ignored. */
export function AnalyticsHelper(props: AnalyticsHelperProps) {
  const [initialProps] = useState(props);
  useEffect(() => {
    try {
      reportScreenView(initialProps);
    } catch (error) {
      // Throwing here would unmount the whole screen.
      log.warn('Could not report the screen view', error);
    }
    if (initialProps.trace !== 'true') return;
    const start = async () => performanceMonitor.startTrace(initialProps.screenName || 'unknown-screen');
    const started = start();
    const report = (error: unknown) => log.warn('A performance trace failed', error);
    started.catch(report);
    // The screen may unmount before its trace has started.
    return () => {
      started.then(
        (trace) => trace.stop().catch(report),
        () => {},
      );
    };
  }, [initialProps]);
  return null;
}

function reportScreenView({
  analytics,
  eventName,
  parameters = {},
  screenName,
  userProperty,
}: AnalyticsHelperProps): void {
  if (eventName) analytics.logEvent(eventName, parameters);
  if (screenName) analytics.setCurrentScreen(screenName);
  if (userProperty?.name && userProperty.value)
    analytics.setUserProperty(userProperty.name, userProperty.value);
}
