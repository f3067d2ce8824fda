import { createContext, useContext } from 'react';
import type { SessionManager } from './SessionManager';

/** For the sign-in and sign-up screens. The rest of the app reads `AuthContext`. */
export const SessionContext = createContext<SessionManager | undefined>(undefined);

export function useSession(): SessionManager {
  const session = useContext(SessionContext);
  if (!session) throw new Error('useSession must be used within a SessionContext provider.');
  return session;
}
