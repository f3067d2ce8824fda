import { TokenManager } from '#/app/contexts/TokenManager';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';
import { WebViewInjector } from '../webview/WebViewInjector';

export const log = new ChannelLogger('VeskContext');

async function currentToken(): Promise<string | null> {
  try {
    return await TokenManager.getToken();
  } catch {
    log.info('setAuthToken: not logged in');
    return null;
  }
}

/** Sets the current user's token on the client's requests. */
export async function authorize(client: HalcyraClient): Promise<void> {
  const token = await currentToken();
  if (token) {
    log.info('setAuthToken: registering token header');
    client.registerHeaders({ Authorization: token });
  } else if (WebViewInjector.isWebView()) {
    const injected = new WebViewInjector().get('Authorization');
    if (typeof injected === 'string' && injected) client.registerHeaders({ Authorization: injected });
    log.info(`setAuthToken: Webview got token from injector: ${Boolean(injected)}`);
  } else {
    log.info('setAuthToken: no token, setting ANONYMOUS');
    client.registerHeaders({ Authorization: 'ANONYMOUS' });
  }
}
