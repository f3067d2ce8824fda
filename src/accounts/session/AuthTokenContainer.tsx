import { type ReactNode, useEffect, useState } from 'react';
import { TokenManager } from '#/app/contexts/TokenManager';

/** Shows nothing until it knows the current token, which is null when nobody is signed in. */
export function AuthTokenContainer({ children }: { children: (token: string | null) => ReactNode }) {
  const [token, setToken] = useState<string | null>();
  useEffect(() => {
    TokenManager.getToken().then(setToken);
  }, []);
  return token !== undefined && children(token);
}
