import { type ReactNode, useEffect, useState } from 'react';
import { settings } from '#/core/config/settings';
import type { Analytics } from '#/core/types/Analytics';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import type { OtherApps } from '#/platform/otherApps/types';
import { store } from '#/platform/store';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';

const log = new ChannelLogger('Rating');

const COUNT_KEY = 'num_prompts';
const TIME_KEY = 'last_prompt_time';
const MIN_SPACES = 2;
const DAY_MS = 86_400_000;
/** The wait before each showing. There is no fourth. */
const WAITS_MS = [0, 3 * DAY_MS, 10 * DAY_MS];

export interface InAppRatingState {
  inRate: boolean;
  /** The store did not open. */
  rateError: boolean;
  close(): void;
  goToAppStore(): void;
  goToFeedback(): void;
  resetErrorState(shouldClear: boolean): void;
}

interface Props {
  numSpaces: number;
  enableInAppRatingPrompt: boolean;
  rateLib: OtherApps['openStorePage'];
  analytics: Analytics;
  children: (state: InAppRatingState) => ReactNode;
}

const readCount = async () => Number.parseInt((await store.get(COUNT_KEY)) ?? '0', 10);

/** Decides whether the prompt is due, and if so logs which showing this is. */
async function shouldShowRate(numSpaces: number, analytics: Analytics): Promise<boolean> {
  const [lastTime, count] = await Promise.all([store.get(TIME_KEY), readCount()]);
  const elapsed = lastTime ? Math.abs(Date.now() - Date.parse(lastTime)) : Number.POSITIVE_INFINITY;
  const isDue = numSpaces >= MIN_SPACES && count < WAITS_MS.length && elapsed > (WAITS_MS[count] ?? 0);
  if (!isDue) return false;
  if (count >= 0) analytics.logEvent(`rating_seen_count${count + 1}`);
  else analytics.logEvent('rating_seen_count_unknown', { count });
  return true;
}

/** Asks Android users with two published spaces for a review, at most three times per device. */
export function InAppRatingController({
  numSpaces,
  enableInAppRatingPrompt,
  rateLib,
  analytics,
  children,
}: Props): ReactNode {
  const [inRate, setInRate] = useState(false);
  const [rateError, setRateError] = useState(false);
  const close = () => setInRate(false);

  const showRate = useStableCallback(async (count: number) => {
    const isSupported = enableInAppRatingPrompt && device.os === 'android' && rateLib;
    if (!isSupported || !(await shouldShowRate(count, analytics))) return close();
    await store.set(COUNT_KEY, String((await readCount()) + 1));
    await store.set(TIME_KEY, new Date().toISOString());
    setInRate(true);
  });
  useEffect(() => {
    showRate(numSpaces).catch((error) => log.warn('Failed to check the rating prompt', error));
  }, [showRate, numSpaces]);

  return children({
    inRate,
    rateError,
    close,
    goToAppStore() {
      analytics.logEvent('rating_go_to_app_store');
      if (!rateLib) return setRateError(true);
      rateLib(settings.androidPackage).then(close, () => {
        analytics.logEvent('rating_go_to_app_store_error');
        setRateError(true);
      });
    },
    goToFeedback() {
      analytics.logEvent('rating_go_to_feedback');
      links
        .open(settings.feedbackFormUrl || `mailto:${settings.feedbackEmail}`)
        .catch((error) => log.warn('Failed to open the feedback form', error));
      close();
    },
    resetErrorState(shouldClear) {
      if (shouldClear) setRateError(false);
    },
  });
}
