import { type ReactNode, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import type { Config } from '#/app/config/ConfigContext';
import { settings } from '#/app/config/settings';
import { GraphQLClientProvider } from '#/data/client/GraphQLClientContext';
import { identity } from '#/platform/identity';
import { AuthContext } from '../contexts/AuthContext';
import { SessionContext } from '../contexts/SessionContext';
import { type OnAuthUpdate, type SessionOptions, SessionOwner } from './SessionOwner';

export interface AuthContextContainerProps extends Pick<SessionOptions, 'tokenManager' | 'logEvent'> {
  config: Config;
  /** Called once at the start, signed in or not, and then at every change. */
  onAuthUpdate: OnAuthUpdate;
  injectedAuthorization?: string;
  children?: ReactNode;
}

/** Gives everything below it the session and the GraphQL client that belongs to it. */
export function AuthContextContainer({ children, ...props }: AuthContextContainerProps) {
  const latest = useRef(props);
  latest.current = props;

  const [session] = useState(() => {
    const { config, tokenManager, injectedAuthorization } = props;
    identity.configure({ ...config, endpoint: settings.identityEndpoint || undefined });
    return new SessionOwner({
      ...config,
      publicApiKey: settings.publicApiKey,
      tokenManager,
      injectedAuthorization,
      onAuthUpdate: (...update) => latest.current.onAuthUpdate(...update),
      logEvent: (...event) => latest.current.logEvent(...event),
    });
  });
  useEffect(() => {
    session.start();
  }, [session]);

  const { client, ...flags } = useSyncExternalStore(session.subscribe, session.getState);
  const { isLoggedIn, isInSignUpFlow, userMissingInfo, isDeleted, fetchUserError, userGroups } = flags;
  const auth = useMemo(
    () => ({
      isLoggedIn,
      isInSignUpFlow,
      userMissingInfo,
      isDeleted,
      fetchUserError,
      userGroups,
      updateUser: session.updateUser,
      logout: session.logout,
      deleteAccount: session.deleteAccount,
    }),
    [session, isLoggedIn, isInSignUpFlow, userMissingInfo, isDeleted, fetchUserError, userGroups],
  );
  return (
    <SessionContext value={session}>
      <AuthContext value={auth}>
        <GraphQLClientProvider client={client}>{children}</GraphQLClientProvider>
      </AuthContext>
    </SessionContext>
  );
}
