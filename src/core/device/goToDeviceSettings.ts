/*
 * Sends the user to wherever permissions can be changed: an explanatory alert on the web, the
 * settings page elsewhere.
 */
import { alerts } from '#/platform/alerts';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('permissions');

/** Opens this app's page in the system settings. */
export async function goToDeviceSettings(): Promise<void> {
  if (device.os === 'web') {
    alerts.show(
      'Your browser decides',
      'You can change what Plenoro may use behind the icon beside the address.',
    );
    return;
  }
  try {
    // The `await` keeps a rejection inside this `try`; without it, neither the log nor the
    // fallback below would run.
    if (device.os === 'android') return await links.openSettings();
  } catch (error) {
    log.error('Could not open the app settings', error);
  }
  await links.open('app-settings:');
}
