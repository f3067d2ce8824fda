import { useState } from 'react';
import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { COPIES } from '#/core/constants/COPIES';
import type { Analytics } from '#/core/types/Analytics';
import type { UserDeleteInput } from '#/data/schema';

export const reasonList = [
  'Not Interested',
  'Process time too long',
  'Capture Failed',
  'Privacy / Data Concerns',
  'Other',
] as const;

export const STEPS = { REASON: 'reason', CONFIRM: 'confirm' } as const;

const propertyOf = (reason: string) => reason.replaceAll('/', 'or').replaceAll(' ', '_');

interface Options {
  analytics: Pick<Analytics, 'logEvent'>;
  goBack(): void;
  deleteAccount(input: UserDeleteInput): Promise<unknown>;
  deviceInfoDevice: string | null;
  deviceInfoVersion: string | null;
}

/** The two steps of deleting an account: giving one reason, and confirming. */
export function useDeleteAccountController(options: Options) {
  const { analytics, deviceInfoDevice: device, deviceInfoVersion: version } = options;
  const [deleteStep, setStep] = useState<(typeof STEPS)[keyof typeof STEPS]>(STEPS.REASON);
  const [reasons, setReasons] = useState<string[]>([]);
  const [deleteDetail, setDeleteDetail] = useState('');
  const [notificationMessage, setNotificationMessage] = useState<string>();
  const [error, setError] = useState(false);
  return {
    deleteStep,
    reasons,
    deleteDetail,
    setDeleteDetail,
    notificationMessage,
    error,
    resetNotificationState: () => setNotificationMessage(undefined),
    toggleReason(reason: string) {
      if (reasons.includes(reason)) setReasons([]);
      else if (reasons.length > 0) setNotificationMessage(COPIES.ONLY_ONE_REASON);
      else setReasons([reason]);
    },
    goToConfirmStep() {
      setNotificationMessage(undefined);
      setStep(STEPS.CONFIRM);
    },
    goBack: () => (deleteStep === STEPS.CONFIRM ? setStep(STEPS.REASON) : options.goBack()),
    async deleteAccount() {
      setError(false);
      try {
        const properties = Object.fromEntries(reasons.map((reason) => [propertyOf(reason), 'true']));
        analytics.logEvent(ANALYTICS_EVENTS.DELETE_ACCOUNT, properties);
        if (device === null || version === null) throw new Error('The device facts are missing.');
        await options.deleteAccount({ feedback: deleteDetail, reasons, device, version });
      } catch {
        // The session logs a failed request.
        setError(true);
      }
    },
  };
}

export type DeleteAccountState = ReturnType<typeof useDeleteAccountController>;
