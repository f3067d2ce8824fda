import { type ReactNode, useContext, useEffect, useState } from 'react';
import { TokenManager } from '#/app/contexts/TokenManager';
import { ConfigContext } from '#/core/config/ConfigContext';
import { settings } from '#/core/config/settings';
import { google } from '#/platform/google';
import { identity } from '#/platform/identity';
import { store } from '#/platform/store';
import { getLogger } from '#/runtime/logging/getLogger';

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
