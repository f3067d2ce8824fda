/** How far an update has come, by the codes of the update service. */
export const SyncStatus = {
  UP_TO_DATE: 0,
  UPDATE_INSTALLED: 1,
  UPDATE_IGNORED: 2,
  UNKNOWN_ERROR: 3,
  SYNC_IN_PROGRESS: 4,
  CHECKING_FOR_UPDATE: 5,
  AWAITING_USER_ACTION: 6,
  DOWNLOADING_PACKAGE: 7,
  INSTALLING_UPDATE: 8,
} as const;

/** When an installed update takes effect. */
export const InstallMode = { IMMEDIATE: 0, ON_NEXT_RESTART: 1, ON_NEXT_RESUME: 2 } as const;
export type InstallMode = (typeof InstallMode)[keyof typeof InstallMode];

export interface SyncOptions {
  deploymentKey: string;
  installMode: InstallMode;
  /** In seconds: how long the app must have been away before it comes back with the update. */
  minimumBackgroundDuration: number;
}

/** The update that runs in place of the installed scripts. */
export interface RunningUpdate {
  description: string;
  isFirstRun: boolean;
}

/** Over-the-air bundle updates. */
export interface Updates {
  /** Without it, the service takes the running update back at the next start. */
  notifyAppReady(): Promise<void>;
  getRunningUpdate(): Promise<RunningUpdate | undefined>;
  /** The newer release, if there is one. */
  checkForUpdate(deploymentKey: string): Promise<object | undefined>;
  sync(
    options: SyncOptions,
    onStatus: (status: number) => void,
    onProgress: (progress: { receivedBytes: number; totalBytes: number }) => void,
  ): Promise<void>;
  restartApp(): void;
}
