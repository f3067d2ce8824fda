import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { ScreenProps } from '#/core/types/Navigator';
import { SyncStatus } from '#/platform/vendors/updates/types';
import { CodePushContext } from '../updates/CodePushContext';
import { FlagsPresentational } from './FlagsPresentational';

/** The Advanced screen. */
export function FlagsScreenComponent({ navigator }: ScreenProps) {
  const { flagsSettings, overrides } = useContext(FlagsContext);
  const { syncStatus, reload, checkForUpdate } = useContext(CodePushContext);
  return (
    <FlagsPresentational
      updateAvailable={syncStatus === SyncStatus.UPDATE_INSTALLED}
      reload={reload}
      checkForUpdate={checkForUpdate}
      flagsSettings={flagsSettings}
      overrides={overrides}
      goBack={() => navigator.popScreen()}
    />
  );
}
