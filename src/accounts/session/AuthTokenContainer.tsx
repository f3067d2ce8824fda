import { type ReactNode, useEffect, useState } from 'react';
import { TokenManager } from '#/app/contexts/TokenManager';
import { keepLoading } from '#/loading/keepLoading';

interface Props {
  /** If given, checks the token again after this time, in milliseconds, and renews it if it has expired. */
  refreshInterval?: number;
  /** Shown while the user's token cannot be renewed. */
  renderFailure: (retry: () => void) => ReactNode;
  children: (token: string | null) => ReactNode;
}

/** Renders nothing until the current token is known. The token is null when no user is signed in. */
export function AuthTokenContainer({ refreshInterval, renderFailure, children }: Props) {
  const [token, setToken] = useState<string | null>();
  const [hasFailed, setHasFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt reads the token at once
  useEffect(() => {
    let cancel = () => {};
    let timer: ReturnType<typeof setTimeout> | undefined;
    const read = () => {
      // Null would open the page for a visitor, so a failed renewal is repeated. Until then, a known token stays.
      cancel = keepLoading(() => TokenManager.readToken(), {
        onLoaded(next) {
          setToken(next ?? null);
          if (refreshInterval) timer = setTimeout(read, refreshInterval);
        },
        onFailed: () => setHasFailed(true),
        isFinal: () => false,
      });
    };
    read();
    return () => {
      clearTimeout(timer);
      cancel();
    };
  }, [refreshInterval, attempt]);

  if (token !== undefined) return children(token);
  const retry = () => {
    setHasFailed(false);
    setAttempt((count) => count + 1);
  };
  return hasFailed && renderFailure(retry);
}
