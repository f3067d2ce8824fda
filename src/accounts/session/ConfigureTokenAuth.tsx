import { type ReactNode, useContext, useEffect, useState } from 'react';
import { ConfigContext } from '#/app/config/ConfigContext';
import { settings } from '#/app/config/settings';
import { google } from '#/platform/google';
import { identity } from '#/platform/identity';
import { store } from '#/platform/store';
import { getLogger } from '#/runtime/logging/getLogger';
import { TokenManager } from './TokenManager';

const logger = getLogger('ConfigureTokenAuth');

/** Draws nothing until everyone below it can ask for a token. */
export function ConfigureTokenAuth({ children }: { children?: ReactNode }) {
  const { googleSSOwebClientId, googleSSOiosClientId } = useContext(ConfigContext);
  const [isConfigured, setConfigured] = useState(false);

  useEffect(() => {
    TokenManager.configure({
      storage: store,
      providers: { COGNITO: { token: identity.token, revoke: identity.signOut }, GOOGLE: google },
    });
    google
      .configure({
        webClientId: googleSSOwebClientId ?? '',
        iosClientId: googleSSOiosClientId ?? '',
        url: `${settings.service}/identity/google`,
      })
      // The other ways to sign in are still there.
      .catch((error) => logger.error(`Google Sign-In could not be set up: ${error}`))
      .finally(() => setConfigured(true));
  }, [googleSSOwebClientId, googleSSOiosClientId]);

  return isConfigured && children;
}
