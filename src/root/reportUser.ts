import { AppConfig } from '#/core/config/stackenv';
import { firebaseUserProperties, userGroups } from '#/core/flags/userGroups';
import type { Analytics } from '#/core/types/Analytics';
import type { MyUserProfileInfo } from '#/data/types';
import { OxlView } from '#/platform/ar';
import { device } from '#/platform/device';
import type { IdentityUser } from '#/platform/identity/types';
import { pinpoint } from '#/platform/vendors/pinpoint';

const GROUPS = Object.keys(userGroups) as Array<keyof typeof userGroups>;

/** Registers this device and user with the push service. */
async function registerForPush({ id, phoneNumber, email, username }: MyUserProfileInfo): Promise<void> {
  const { AWS_PINPOINT_APP_ID: appId, AWS_REGION: region, GCM_CHANNEL_TYPE, APNS_CHANNEL_TYPE } = AppConfig;
  const isAndroid = device.os === 'android';
  pinpoint.configure({
    disabled: false,
    autoSessionRecord: false,
    appId,
    region,
    endpoint: {
      channelType: isAndroid ? GCM_CHANNEL_TYPE : APNS_CHANNEL_TYPE,
      userId: String(id),
      userAttributes: { phoneNumber: [phoneNumber ?? ''], email: [email ?? ''], userName: [username ?? ''] },
      optOut: 'NONE',
    },
  });
  // On Android the push token comes from the AR module, which Expo Go lacks.
  if (isAndroid && !OxlView.isAvailable) return;
  await pinpoint.updateEndpoint(isAndroid ? { address: await OxlView.requestToken() } : { immediate: true });
  pinpoint.configurePush({ appId, region, requestIOSPermissions: false });
}

/** Reports the signed-in user to the analytics and push services. */
export function reportUser(
  analytics: Analytics,
  user: MyUserProfileInfo,
  groups: ReadonlySet<string>,
  identityUser: IdentityUser | undefined,
): void {
  // Not awaited: a failure counts as an unhandled rejection.
  registerForPush(user);
  analytics.setUserId(user.id);
  if (identityUser) {
    for (const group of GROUPS) {
      analytics.setUserProperty(firebaseUserProperties[group], String(groups.has(userGroups[group])));
    }
  } else {
    analytics.setUserProperty(firebaseUserProperties.WHITELIST, 'true');
  }
  const names = identityUser ? [...groups] : [userGroups.WHITELIST];
  analytics.setUserProperty('userGroups', names.join(' '));
}
