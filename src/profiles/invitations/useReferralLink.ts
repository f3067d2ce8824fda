import { useEffect, useState } from 'react';
import { messageOf } from '#/core/messageOf';
import { useReferralCode } from '#/data/users/userContainers';
import { useShare } from '#/feeds/share/Share';
import type { ShareArgs } from '#/feeds/share/shareArgs';
import { keepLoading } from '#/loading/keepLoading';

const TITLE = 'Get the Plenoro app';
const DESCRIPTION =
  "Hi, come join me on Plenoro. It's a new way to capture, edit and explore reality. Download it at";

const getShareVars = (referralCode: string): ShareArgs => ({
  id: referralCode,
  imageUrl: '',
  webPath: '/earlyaccess',
  deeplinkUrl: '/mapfeed',
  deeplinkTitle: TITLE,
  deeplinkDescription: DESCRIPTION,
  shareTitle: TITLE,
  shareMessage: DESCRIPTION,
  dialogTitle: 'Share Plenoro',
  eventPayload: { location: 'invite_screen' },
});

/** The signed-in user's referral link and the invitation that carries it. Both are "" until the link exists. */
export function useReferralLink() {
  const { referralCode, error: codeError } = useReferralCode();
  const { getDeepLink, shareNative } = useShare();
  const [deepLink, setDeepLink] = useState('');
  const [error, setError] = useState<string | null>(null);

  useEffect(() => {
    if (!referralCode) return;
    return keepLoading(() => getDeepLink(getShareVars(referralCode), true), {
      onLoaded(link) {
        setDeepLink(link);
        setError(null);
      },
      onFailed: (failure) => setError(messageOf(failure)),
    });
  }, [referralCode, getDeepLink]);

  return {
    deepLink,
    fullShareMessage: deepLink && `${DESCRIPTION} ${deepLink}`,
    error: error ?? (codeError ? 'Your invitation link could not be loaded.' : null),
    openShareNative: () =>
      void shareNative(getShareVars(referralCode), true).catch((failure) => setError(messageOf(failure))),
  };
}
