/*
 * Hands a draft to the system's messaging app through an `sms:` URL, whose form depends on the
 * platform.
 */
import { settings } from '#/core/config/settings';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Invitations');

/** Opens the messaging app with a draft. The message is not escaped. */
export function composeTextMessage(message: string, phoneNumber?: string): void {
  // For the number 123, Android gets `sms:123?body=` and iOS `sms:123&body=`; without a number,
  // Android gets `sms:?addresses=null&body=`.
  const androidQuery = phoneNumber ? '?' : '?addresses=null&';
  links
    .open(`sms:${phoneNumber ?? ''}${device.os === 'ios' ? '&' : androidQuery}body=${message}`)
    .catch((error) => log.warn('Failed to open the messaging app', error));
}

export const inviteByTextMessage = (): void =>
  composeTextMessage(`Hi, come join me on Plenoro. Sign-up at ${settings.website}/signup`);
