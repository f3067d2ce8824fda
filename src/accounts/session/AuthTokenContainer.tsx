import { type ReactNode, useEffect, useState } from 'react';
import { TokenManager } from '#/app/contexts/TokenManager';

interface Props {
  /** If given, checks for a renewed token at this interval, in milliseconds. */
  refreshInterval?: number;
  children: (token: string | null) => ReactNode;
}

/** Renders nothing until the current token is known. The token is null when no user is signed in. */
export function AuthTokenContainer({ refreshInterval, children }: Props) {
  const [token, setToken] = useState<string | null>();
  useEffect(() => {
    // A failed renewal keeps the previous token, which may still be valid.
    const read = () =>
      TokenManager.getToken().then((next) => setToken((previous) => next ?? previous ?? null));
    read();
    if (!refreshInterval) return;
    const timer = setInterval(read, refreshInterval);
    return () => clearInterval(timer);
  }, [refreshInterval]);
  return token !== undefined && children(token);
}
