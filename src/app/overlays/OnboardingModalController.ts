import { type ReactNode, useEffect, useState } from 'react';
import { Onboarding } from '#/app/contexts/Onboarding';
import type { Analytics } from '#/core/types/Analytics';
import { useLatest } from '#/platform/hooks/useLatest';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Welcome');
const KEY = 'welcomeScreen';

interface Props {
  analytics: Pick<Analytics, 'logEvent'>;
  width: number;
  height: number;
  fontScale: number;
  /** `isOpen` is undefined until it has been read. */
  children: (modal: { isOpen: boolean | undefined; hideModal: () => void }) => ReactNode;
}

/** Shows the welcome screen once per install. */
export function OnboardingModalController({ children, ...props }: Props): ReactNode {
  const [showModal, setShowModal] = useState<boolean>();
  const latest = useLatest(props);

  useEffect(() => {
    let isMounted = true;
    const checkSeen = async () => {
      const wasSeen = await Onboarding.getSingleton()
        .check(KEY)
        .catch((error) => {
          log.warn('Failed to read the welcome screen flag', error);
          return true;
        });
      if (!isMounted) return;
      if (!wasSeen) latest.current.analytics.logEvent('start_mapfeed_onboarding');
      setShowModal(!wasSeen);
    };
    checkSeen();
    return () => {
      isMounted = false;
    };
  }, []);

  function hideModal(): void {
    const { analytics, width, height, fontScale } = props;
    analytics.logEvent('end_mapfeed_onboarding');
    analytics.logEvent('device_scale_info', { width, height, fontScale });
    Onboarding.getSingleton()
      .checkAndSet(KEY)
      .catch((error) => log.warn('Failed to store the welcome screen flag', error));
    setShowModal(false);
  }

  return children({ isOpen: showModal, hideModal });
}
