import { settings } from '#/core/config/settings';
import type { Analytics } from '#/core/types/Analytics';
import { shareSheet } from '#/platform/shareSheet';

interface Options {
  /** Marks the code as shared on the service. */
  onShareCode(code: string): Promise<unknown>;
  analytics: Pick<Analytics, 'logEvent'>;
}

/** Offers an invitation code in the share sheet. It is used up only if the user goes through with it. */
export async function shareCode(code: string, { onShareCode, analytics }: Options): Promise<void> {
  if (!code) return;
  const message =
    'Hi, come join me on Plenoro. It’s a new way to capture the world in 3D. Download the early access app at ' +
    `${settings.website}/earlyaccess and use the invite code ${code} when you sign-up.`;
  if ((await shareSheet.open({ title: 'Plenoro', message })) === 'cancelled') return;
  await onShareCode(code);
  analytics.logEvent('share_code', { id: code });
}
