import { useContext, useEffect } from 'react';
import { VeskContext } from '#/app/services/VeskContext';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import type { Analytics } from '#/core/types/Analytics';
import { OxlView } from '#/platform/ar';

/** Reports every failed upload of the native AR module to analytics while it is mounted. */
export function TarsenAnalyticsHelper(props: { analytics?: Pick<Analytics, 'logEvent'> }) {
  const services = useContext(VeskContext);
  const { analytics = services.analytics } = props;
  useEffect(() => {
    const subscription = OxlView.onUploadFail((payload) =>
      analytics.logEvent(ANALYTICS_EVENTS.TARSEN_UPLOAD_FAIL, payload),
    );
    return () => subscription.remove();
  }, [analytics]);
  return null;
}
