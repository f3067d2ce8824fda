import { useContext } from 'react';
import { SyncStatus } from '#/platform/updates/types';
import { FlagsContext } from '../flags/FlagsContext';
import type { ScreenProps } from '../types/Navigator';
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
