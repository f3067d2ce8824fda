import { type ReactNode, useEffect, useState } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { otherApps } from '#/platform/otherApps';
import { ChannelLogger } from '#/runtime/logging/log';
import { createAppLinkURI, SHARE_APP_PACKAGES, type ShareApp } from './shareTargets';

const log = new ChannelLogger('Share');

export interface ShareToAppOptions {
  analytics: Analytics;
  eventName?: string;
  eventPayload?: object;
}

export interface ShareToApp {
  hasWhatsapp: boolean;
  hasMessenger: boolean;
  loadingText: boolean;
  loadingTwitter: boolean;
  loadingMessenger: boolean;
  loadingWhatsapp: boolean;
  error: string | undefined;
  /** Opens an app's compose screen. Rejects if the app does not open. */
  shareToApp(
    platform: ShareApp,
    link: string,
    message: string,
    extraParams?: Record<string, string> | null,
  ): Promise<void>;
}

/** Checks once, at mount. A failed check counts as not installed. */
export function useIsInstalled(app: keyof typeof SHARE_APP_PACKAGES.IOS): boolean {
  const [isInstalled, setInstalled] = useState(false);
  useEffect(() => {
    const id = SHARE_APP_PACKAGES[device.os === 'ios' ? 'IOS' : 'ANDROID'][app];
    otherApps.isInstalled(id).then(setInstalled, () => setInstalled(false));
  }, [app]);
  return isInstalled;
}

/** Finds the installed messaging apps and opens them with a link. */
export function useShareToApp({
  analytics,
  eventName = 'share_to_app',
  eventPayload,
}: ShareToAppOptions): ShareToApp {
  const [opening, setOpening] = useState<ShareApp>();
  const [error, setError] = useState<string>();
  return {
    hasWhatsapp: useIsInstalled('WHATSAPP'),
    hasMessenger: useIsInstalled('MESSENGER'),
    loadingText: opening === 'text',
    loadingTwitter: opening === 'twitter',
    loadingMessenger: opening === 'messenger',
    loadingWhatsapp: opening === 'whatsapp',
    error,
    async shareToApp(platform, link, message, extraParams) {
      setOpening(platform);
      try {
        const url = createAppLinkURI(device.os !== 'ios', platform, link, message, extraParams);
        if (!url) return log.warn(`Can't share to unknown platform: ${platform}`);
        await links.open(url);
        analytics.logEvent(eventName, { ...eventPayload, platform });
      } catch (failure) {
        setError('Error sharing to app, please try again.');
        throw failure;
      } finally {
        setOpening(undefined);
      }
    },
  };
}

export function ShareToAppController({
  children,
  ...options
}: ShareToAppOptions & { children: (state: ShareToApp) => ReactNode }): ReactNode {
  return children(useShareToApp(options));
}
