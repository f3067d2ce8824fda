import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { useNotificationsOff } from './useNotificationsOff';

/** Whether to offer the "Turn on Notifications" link. Once true, it stays true. */
export function useShouldShowNotifLink(): boolean {
  const { enableFTUENotifPrompt } = useContext(FlagsContext).settings;
  return useNotificationsOff({ enabled: enableFTUENotifPrompt, promptSeen: true });
}
