import { createContext, type ReactNode, useContext } from 'react';
import { analytics as firebase } from '#/platform/vendors/analytics';
import { pinpoint } from '#/platform/vendors/pinpoint';
import { DeviceInfoContext } from '../device/DeviceInfoContext';
import { SegmentAnalyticsContext } from './SegmentAnalyticsContext';
import { VeskAnalytics } from './VeskAnalytics';

const shared = new VeskAnalytics(pinpoint, firebase);

/** Provides analytics to screens. */
export const AnalyticsContext = createContext(shared);

interface Props {
  analytics?: VeskAnalytics;
  children?: ReactNode;
}

export function AnalyticsContextContainer({ analytics = shared, children }: Props) {
  // Set during render, since the screens below log their first events before any effect here runs.
  analytics.setDeviceInfo(useContext(DeviceInfoContext));
  analytics.setSegmentAPI(useContext(SegmentAnalyticsContext));
  return <AnalyticsContext value={analytics}>{children}</AnalyticsContext>;
}
