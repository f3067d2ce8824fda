import { type ReactNode, useContext, useEffect, useState } from 'react';
import { TokenManager } from '#/app/contexts/TokenManager';
import { ConfigContext } from '#/core/config/ConfigContext';
import { settings } from '#/core/config/settings';
import { google } from '#/platform/google';
import { identity } from '#/platform/identity';
import { secureStore } from '#/platform/secureStore';
import { store } from '#/platform/store';
import { getLogger } from '#/runtime/logging/getLogger';

const logger = getLogger('ConfigureTokenAuth');

/** Renders its children once the token providers are configured. */
export function ConfigureTokenAuth({ children }: { children?: ReactNode }) {
  const { googleSSOwebClientId, googleSSOiosClientId } = useContext(ConfigContext);
  const [isConfigured, setConfigured] = useState(false);

  useEffect(() => {
    TokenManager.configure({
      // A tab with its own tokens has its own session.
      storage: secureStore.isPersistent ? store : secureStore,
      providers: { COGNITO: { token: identity.token, revoke: identity.signOut }, GOOGLE: google },
    });
    google
      .configure({
        webClientId: googleSSOwebClientId ?? '',
        iosClientId: googleSSOiosClientId ?? '',
        url: `${settings.service}/identity/google`,
      })
      // The other sign-in methods still work.
      .catch((error) => logger.error(`Google Sign-In could not be set up: ${error}`))
      .finally(() => setConfigured(true));
  }, [googleSSOwebClientId, googleSSOiosClientId]);

  return isConfigured && children;
}
