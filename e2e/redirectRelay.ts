import type { BrowserContext } from 'playwright-core';
import type { RunningService } from '../service/startService';

/** Redirects a browser's relay connections from the build's fixed ports to the test service's ephemeral ones. */
export async function redirectRelay(context: BrowserContext, service: RunningService): Promise<void> {
  const ports = {
    [process.env.RELAY_PORT || 8088]: new URL(service.relayUrl).port,
    [process.env.RELAY_HTTP_PORT || 8089]: new URL(service.relayHttpUrl).port,
  };
  await context.addInitScript(`{
    const ports = ${JSON.stringify(ports)};
    const redirect = (url) =>
      typeof url === 'string' ? url.replace(/:(\\d+)/, (all, port) => (ports[port] ? ':' + ports[port] : all)) : url;
    const { fetch, WebSocket } = window;
    window.fetch = (url, init) => fetch(redirect(url), init);
    window.WebSocket = class extends WebSocket {
      constructor(url, protocols) {
        super(redirect(url), protocols);
      }
    };
  }`);
}
