import { createContext } from 'react';
import type { InstallMode } from '#/platform/vendors/updates/types';

export interface OtaInfo {
  /** Whether an update runs in place of the installed scripts. */
  isOta: boolean;
  /** As its description tells it. */
  otaVersion: unknown;
  isFirstRun: boolean;
}

export interface CodePush {
  /** The last status that the update service told. */
  syncStatus: number;
  /** Whole percent. */
  downloadProgress: number | null;
  otaInfo: OtaInfo;
  checkForUpdate(): Promise<void>;
  sync(installMode?: InstallMode): Promise<void>;
  /** Starts the app anew, with an update that waits for it. */
  reload(): Promise<void>;
}

/** No status of the service. */
export const NO_STATUS = 10000;

const nothing = async () => {};

export const codePushInitialValue: CodePush = {
  syncStatus: NO_STATUS,
  downloadProgress: null,
  otaInfo: { isOta: false, otaVersion: null, isFirstRun: false },
  checkForUpdate: nothing,
  sync: nothing,
  reload: nothing,
};

export const CodePushContext = createContext(codePushInitialValue);
