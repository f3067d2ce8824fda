import { type ReactNode, useEffect, useState } from 'react';
import { settings } from '#/core/config/settings';
import { ANDROID_APP_STORE, IOS_APP_STORE } from '#/core/constants/links';
import type { DeviceInfo } from '#/core/types/DeviceInfo';
import { device } from '#/platform/device';
import { links } from '#/platform/links';
import { isOlderVersion } from './isOlderVersion';

interface Props {
  deviceInfo: Pick<DeviceInfo, 'OS' | 'bundleID' | 'version'>;
  minAcceptableVersion: string;
  children: (gate: { isOpen: boolean | undefined; openAppStore: () => void }) => ReactNode;
}

function isDeveloperBuild({ OS, bundleID }: Props['deviceInfo']): boolean {
  const developerBundleID = OS === 'ios' ? settings.developerIosBundle : settings.developerAndroidPackage;
  return developerBundleID !== '' && bundleID === developerBundleID;
}

const openAppStore = () => links.open(device.os === 'android' ? ANDROID_APP_STORE : IOS_APP_STORE);

/** Checks once whether this app version is too old for the service. */
export function ForceUpdateController({ deviceInfo, minAcceptableVersion, children }: Props): ReactNode {
  const [showModal, setShowModal] = useState<boolean>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: checked on mount only, so that the user is never interrupted
  useEffect(() => {
    setShowModal(false);
    // Asynchronous, so that an invalid version is reported and keeps the gate closed.
    const checkVersion = async () => {
      if (!isDeveloperBuild(deviceInfo)) {
        setShowModal(isOlderVersion(deviceInfo.version ?? '', minAcceptableVersion));
      }
    };
    checkVersion();
  }, []);

  return children({ isOpen: showModal, openAppStore });
}
