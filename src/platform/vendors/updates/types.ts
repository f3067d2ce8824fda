/** The update service's sync status codes. */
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

interface SyncOptions {
  deploymentKey: string;
  installMode: InstallMode;
  /** In seconds: how long the app must be in the background before the update applies on resume. */
  minimumBackgroundDuration: number;
}

/** The update that is running instead of the embedded bundle. */
interface RunningUpdate {
  description: string;
  isFirstRun: boolean;
}

/** Over-the-air bundle updates. */
export interface Updates {
  /** Without this call, the running update is rolled back at the next launch. */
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
