import { createContext } from 'react';
import type { InstallMode } from '#/platform/vendors/updates/types';

export interface OtaInfo {
  /** Whether an over-the-air update is running instead of the installed bundle. */
  isOta: boolean;
  /** From the update's description. */
  otaVersion: unknown;
  isFirstRun: boolean;
}

export interface CodePush {
  /** The last status from the update service. */
  syncStatus: number;
  /** An integer percentage. */
  downloadProgress: number | null;
  otaInfo: OtaInfo;
  checkForUpdate(): Promise<void>;
  sync(installMode?: InstallMode): Promise<void>;
  /** Restarts the app, applying a pending update. */
  reload(): Promise<void>;
}

/** Placeholder until the update service reports a status. */
const NO_STATUS = 10000;

const noop = async () => {};

export const codePushInitialValue: CodePush = {
  syncStatus: NO_STATUS,
  downloadProgress: null,
  otaInfo: { isOta: false, otaVersion: null, isFirstRun: false },
  checkForUpdate: noop,
  sync: noop,
  reload: noop,
};

export const CodePushContext = createContext(codePushInitialValue);
