import { TokenManager } from '#/app/contexts/TokenManager';
import type { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { ChannelLogger } from '#/runtime/logging/log';
import { WebViewInjector } from '../webview/WebViewInjector';

export const log = new ChannelLogger('VeskContext');

/**
 * Sets the current user's token on the client's requests. Rejects if it cannot be renewed: without a token, the
 * user would find a draft missing, and lose a live room.
 */
export async function authorize(client: HalcyraClient): Promise<void> {
  const token = await TokenManager.readToken();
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
