import { type ReactNode, useCallback, useEffect, useMemo, useState } from 'react';
import { appState } from '#/platform/appState';
import { useLatest } from '#/platform/hooks/useLatest';
import { updates } from '#/platform/vendors/updates';
import { InstallMode } from '#/platform/vendors/updates/types';
import { getLogger } from '#/runtime/logging/getLogger';
import { type CodePush, CodePushContext, codePushInitialValue, type OtaInfo } from './CodePushContext';

const logger = getLogger('CodePushContextContainer');

interface Props {
  deploymentKey: string;
  /** When an installed update takes effect. */
  installMode?: InstallMode;
  /** In seconds: how long the app must be in the background before it resumes with the update. */
  minimumBackgroundDuration?: number;
  children?: ReactNode;
}

/** Returns the details of the running update; empty if there is none or its description is malformed. */
async function readOtaInfo(): Promise<OtaInfo | undefined> {
  const running = await updates.getRunningUpdate();
  if (!running) return undefined;
  logger.info(running.description);
  try {
    const { ota_version: otaVersion = null } = JSON.parse(running.description);
    return { isOta: true, otaVersion, isFirstRun: running.isFirstRun };
  } catch {
    logger.warn('Error reading OTA update state!');
    return undefined;
  }
}

const percent = (received: number, total: number) => (received ? Math.floor((received * 100) / total) : null);

/** Checks for updates at start-up and whenever the app returns to the foreground. */
export function CodePushContextContainer(props: Props) {
  const { deploymentKey, children } = props;
  const latest = useLatest(props);
  const [state, setState] = useState(codePushInitialValue);

  const sync = useCallback(async (installMode?: InstallMode) => {
    const { deploymentKey, minimumBackgroundDuration = 60 } = latest.current;
    const mode = installMode ?? latest.current.installMode ?? InstallMode.ON_NEXT_RESUME;
    await updates.sync(
      { deploymentKey, installMode: mode, minimumBackgroundDuration },
      (syncStatus) => setState((previous) => ({ ...previous, syncStatus })),
      ({ receivedBytes, totalBytes }) =>
        setState((previous) => ({ ...previous, downloadProgress: percent(receivedBytes, totalBytes) })),
    );
  }, []);
  const checkForUpdate = useCallback(async () => {
    if (await updates.checkForUpdate(latest.current.deploymentKey)) await sync();
  }, [sync]);

  useEffect(() => {
    updates.notifyAppReady();
    readOtaInfo().then((otaInfo) => otaInfo && setState((previous) => ({ ...previous, otaInfo })));
    return appState.onChange((status) => {
      if (status === 'active') checkForUpdate();
    });
  }, [checkForUpdate]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: checks again when the deployment changes
  useEffect(() => {
    checkForUpdate();
  }, [deploymentKey, checkForUpdate]);

  const value = useMemo<CodePush>(
    () => ({ ...state, checkForUpdate, sync, reload: async () => updates.restartApp() }),
    [state, checkForUpdate, sync],
  );
  return <CodePushContext value={value}>{children}</CodePushContext>;
}
