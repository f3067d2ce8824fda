import { useNotificationsOff } from '#/upload/prompts/useNotificationsOff';

/** @public */
export { ONBOARDING_KEY } from '#/app/contexts/Onboarding';

/** Whether to ask for notifications, which happens once, on arriving from an upload. Once true, it stays true. */
export function useFTUEModal(navigatorHistory: readonly string[], enableFTUENotifPrompt: boolean): boolean {
  const isAfterUpload =
    enableFTUENotifPrompt &&
    navigatorHistory.length > 3 &&
    navigatorHistory.at(-2) === 'SPACE_UPLOAD_PROGRESS';
  return useNotificationsOff({ enabled: isAfterUpload, promptSeen: false });
}
