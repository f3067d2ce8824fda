import { useContext, useEffect } from 'react';
import { VeskContext } from '#/app/legacy/VeskContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import type { Analytics } from '#/core/types/Analytics';
import { OxlView } from '#/platform/ar';

/** Reports every failed upload of the native AR module to analytics while it is mounted. */
export function TarsenAnalyticsHelper(props: { analytics?: Pick<Analytics, 'logEvent'> }) {
  const legacy = useContext(VeskContext);
  const { analytics = legacy.analytics } = props;
  useEffect(() => {
    const subscription = OxlView.onUploadFail((payload) =>
      analytics.logEvent(ANALYTICS_EVENTS.TARSEN_UPLOAD_FAIL, payload),
    );
    return () => subscription.remove();
  }, [analytics]);
  return null;
}
