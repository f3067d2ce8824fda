import { type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { VeskContext } from '#/app/services/VeskContext';
import { ConfigContext } from '#/core/config/ConfigContext';
import { settings } from '#/core/config/settings';
import { messageOf } from '#/core/messageOf';
import { deepLinks } from '#/platform/deepLinks';
import { shareSheet } from '#/platform/shareSheet';
import type { ShareResult } from '#/platform/shareSheet/types';
import { ChannelLogger } from '#/runtime/logging/log';
import type { ShareArgs } from './shareArgs';

const log = new ChannelLogger('Share');

export interface ShareProps {
  /** The system's share sheet is opening or open. */
  loading: boolean;
  error: string;
  /** Resolves to a short link. With `appOnly`, a phone without the app is not sent to the space viewer. */
  getDeepLink(args: ShareArgs, appOnly?: boolean): Promise<string>;
  /** Opens the system's share sheet with a short link. A cancel is not a failure. */
  shareNative(args: ShareArgs, appOnly?: boolean): Promise<ShareResult | undefined>;
}

function createShortLink(webSpaceViewUrl: string, args: ShareArgs, appOnly: boolean): Promise<string> {
  const { id, webPath, deeplinkUrl, deeplinkTitle: title, deeplinkDescription: description } = args;
  const imageUrl = args.imageUrl || settings.shareBannerUrl;
  const webUrl = webSpaceViewUrl + webPath;
  return deepLinks.createShortUrl(
    { id, title, description, imageUrl },
    {
      $desktop_url: webUrl,
      $deeplink_path: deeplinkUrl,
      $og_title: title,
      $og_description: description,
      $og_image_url: imageUrl,
      ...(appOnly ? {} : { $ios_url: webUrl, $android_url: webUrl }),
      $twitter_card: 'summary',
      $twitter_title: title,
      $twitter_description: description,
      $twitter_image_url: imageUrl,
      $twitter_site: deeplinkUrl,
    },
  );
}

/** Creates short links and opens the system's share sheet with them. The functions keep their identity. */
export function useShare(): ShareProps {
  const { webSpaceViewUrl } = useContext(ConfigContext);
  const { analytics } = useContext(VeskContext);
  const [loading, setLoading] = useState(false);
  const [error, setError] = useState('');

  const getDeepLink = useCallback(
    (args: ShareArgs, appOnly = false) => createShortLink(webSpaceViewUrl, args, appOnly),
    [webSpaceViewUrl],
  );

  const shareNative = useCallback(
    async (args: ShareArgs, appOnly = false) => {
      const { deeplinkUrl, shareTitle: title, shareMessage: message = '', eventPayload = {} } = args;
      if (!deeplinkUrl) {
        log.error('No deeplink url');
        return undefined;
      }
      setLoading(true);
      try {
        const url = await getDeepLink(args, appOnly);
        const shareResult = await shareSheet.open({ url, title, subject: title, message });
        analytics.logEvent('create_deeplink', { eventPayload, shareResult });
        return shareResult;
      } catch (failure) {
        setError(messageOf(failure));
        throw failure;
      } finally {
        setLoading(false);
      }
    },
    [analytics, getDeepLink],
  );

  return useMemo(
    () => ({ loading, error, getDeepLink, shareNative }),
    [loading, error, getDeepLink, shareNative],
  );
}

/** @public */
export function ShareContainer({ children }: { children: (share: ShareProps) => ReactNode }): ReactNode {
  return children(useShare());
}

export { ShareContainer as Share };
