import { useEffect, useState } from 'react';
import { ONBOARDING_KEY, Onboarding } from '#/app/contexts/Onboarding';
import { permissions } from '#/platform/permissions';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Onboarding');

async function areNotificationsOff(promptSeen: boolean): Promise<boolean> {
  const isSeen = await Onboarding.getSingleton().check(ONBOARDING_KEY);
  return isSeen === promptSeen && (await permissions.check('notification')) !== 'authorized';
}

/**
 * Whether notifications are off for a user who has, or has not, seen the first-time prompt. Checks when `enabled`
 * turns true. Once true, it stays true.
 */
export function useNotificationsOff({
  enabled,
  promptSeen,
}: {
  enabled: boolean;
  promptSeen: boolean;
}): boolean {
  const [isOff, setOff] = useState(false);
  useEffect(() => {
    if (!enabled) return;
    areNotificationsOff(promptSeen).then(
      (off) => off && setOff(true),
      (error) => log.warn('Failed to check the notification permission', error),
    );
  }, [enabled, promptSeen]);
  return isOff;
}
