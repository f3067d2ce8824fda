import { useEffect, useState } from 'react';
import { ONBOARDING_KEY, Onboarding } from '#/app/contexts/Onboarding';
import { permissions } from '#/platform/permissions';
import { ChannelLogger } from '#/runtime/logging/log';

export { ONBOARDING_KEY };

const log = new ChannelLogger('Onboarding');

async function needsPrompt(): Promise<boolean> {
  const isSeen = await Onboarding.getSingleton().check(ONBOARDING_KEY);
  return !isSeen && (await permissions.check('notification')) !== 'authorized';
}

/** Whether to ask for notifications, which happens once, on arriving from an upload. Once true, it stays true. */
export function useFTUEModal(navigatorHistory: readonly string[], enableFTUENotifPrompt: boolean): boolean {
  const [showFTUEModal, setShowFTUEModal] = useState(false);
  const isAfterUpload =
    enableFTUENotifPrompt &&
    navigatorHistory.length > 3 &&
    navigatorHistory.at(-2) === 'SPACE_UPLOAD_PROGRESS';
  useEffect(() => {
    if (!isAfterUpload) return;
    needsPrompt().then(
      (isNeeded) => isNeeded && setShowFTUEModal(true),
      (error) => log.warn('Failed to check the notification permission', error),
    );
  }, [isAfterUpload]);
  return showFTUEModal;
}
