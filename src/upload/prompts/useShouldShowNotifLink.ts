import { useContext, useEffect, useState } from 'react';
import { ONBOARDING_KEY, Onboarding } from '#/app/contexts/Onboarding';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { permissions } from '#/platform/permissions';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Onboarding');

/** Whether the user has seen the first-time prompt and still has notifications off. */
async function shouldShowNotifLink(): Promise<boolean> {
  const isSeen = await Onboarding.getSingleton().check(ONBOARDING_KEY);
  return isSeen && (await permissions.check('notification')) !== 'authorized';
}

/** Whether to offer the "Turn on Notifications" link. Once true, it stays true. */
export function useShouldShowNotifLink(): boolean {
  const { enableFTUENotifPrompt } = useContext(FlagsContext).settings;
  const [isShown, setShown] = useState(false);
  useEffect(() => {
    if (!enableFTUENotifPrompt) return;
    shouldShowNotifLink().then(
      (show) => show && setShown(true),
      (error) => log.warn('Failed to check the notification permission', error),
    );
  }, [enableFTUENotifPrompt]);
  return isShown;
}
