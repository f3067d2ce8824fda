import { createContext, useContext } from 'react';
import type { SessionOwner } from './SessionOwner';

/** For the sign-in and sign-up screens. The rest of the app reads `AuthContext`. */
export const SessionContext = createContext<SessionOwner | undefined>(undefined);

export function useSession(): SessionOwner {
  const session = useContext(SessionContext);
  if (!session) throw new Error('There is no session here.');
  return session;
}
