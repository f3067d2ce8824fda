/*
 * Finds a session by identifier in the upload context and checks that it has the details the
 * screens need, returning either the session or a problem text.
 */
import { useContext } from 'react';
import { UploadManagerContext } from '#/app/contexts/UploadManagerContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { UploadSession } from '#/core/types/UploadSession';

export const NO_SESSION = 'No matching session found!';

/** Returns the session that an upload screen shows, or why it cannot be shown. */
export function useUploadSession(identifier: string): { session: UploadSession } | { problem: string } {
  const { sessions } = useContext(UploadManagerContext);
  const { verboseLogs, enableSpaceCreateWithoutPOI } = useContext(FlagsContext).settings;
  const session = sessions.find((candidate) => candidate.identifier === identifier);
  if (!session) {
    const known = JSON.stringify(sessions.map((candidate) => candidate.identifier));
    return { problem: verboseLogs ? `Should not happen! looked for ${identifier} in${known}` : NO_SESSION };
  }
  // An empty name fails like a missing one.
  if (!session.spaceCreationState.name) return { problem: 'no name!' };
  // A missing place is a problem just while `enableSpaceCreateWithoutPOI` is off; the name is
  // required either way.
  if (!session.spaceCreationState.poi && !enableSpaceCreateWithoutPOI) return { problem: 'no poi!' };
  return { session };
}
