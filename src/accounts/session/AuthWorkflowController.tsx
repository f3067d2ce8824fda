import { type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';
import type { Config } from '#/core/config/ConfigContext';
import type { FlagUser } from '#/core/flags/FlagsManager';
import type { DeviceInfo } from '#/core/types/DeviceInfo';
import { device } from '#/platform/device';
import { formatBuildNumber } from '../formatBuildNumber';
import type { OnAuthUpdate } from './SessionManager';

export interface AuthWorkflowControllerProps {
  config: Config;
  settings: object;
  manager: { setUserProperties(user: FlagUser): void };
  debug: boolean;
  deviceInfo: DeviceInfo;
  /** Describes the over-the-air update that is running, if any. */
  otaInfo?: { isOta: boolean; otaVersion: unknown };
  onAuthUpdate: OnAuthUpdate;
  children: (args: { config: Config; authUpdateHandler: OnAuthUpdate }) => ReactNode;
}

type Update = Parameters<OnAuthUpdate>;

/** Without an identity user, the flag service gets an anonymous one. */
function toFlagUser([user, groups, identityUser]: Update, custom: Record<string, unknown>): FlagUser {
  if (!identityUser) return {};
  const { sub, email = '', phone_number: phoneNumber = '' } = identityUser.attributes;
  return {
    key: sub,
    name: user?.username ?? '',
    firstName: user?.firstName ?? '',
    lastName: user?.lastName ?? '',
    custom: { ...custom, phoneNumber, email, userGroups: [...groups] },
  };
}

/** Configures the session with this build's API, and reports the signed-in user to the flag service. */
export function AuthWorkflowController({
  config,
  manager,
  debug,
  deviceInfo,
  otaInfo,
  onAuthUpdate,
  children,
}: AuthWorkflowControllerProps) {
  const [update, setUpdate] = useState<Update>();
  const { version, buildNumber } = deviceInfo;

  useEffect(() => {
    if (!update || !version || !buildNumber || !otaInfo) return;
    const custom = {
      platform: device.os,
      country: device.country(),
      appVersion: debug ? '0.0.0' : version,
      appBuildNumber: debug ? '0' : formatBuildNumber(buildNumber),
      ...(otaInfo.isOta && { otaVersion: otaInfo.otaVersion }),
    };
    manager.setUserProperties(toFlagUser(update, custom));
  }, [update, version, buildNumber, otaInfo, debug, manager]);

  const authUpdateHandler = useCallback<OnAuthUpdate>(
    (...next) => {
      onAuthUpdate(...next);
      setUpdate(next);
    },
    [onAuthUpdate],
  );
  const sessionConfig = useMemo(() => {
    const url = new URL('graphql', config.apiUrl).href;
    return { ...config, graphqlUrl: url, publicGraphqlUrl: url };
  }, [config]);
  return children({ config: sessionConfig, authUpdateHandler });
}
