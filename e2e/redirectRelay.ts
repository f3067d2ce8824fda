import type { BrowserContext, Page } from 'playwright-core';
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
    const openSockets = new Set();
    let isReachable = true;
    window.fetch = (url, init) => fetch(redirect(url), init);
    window.WebSocket = class extends WebSocket {
      constructor(url, protocols) {
        super(isReachable ? redirect(url) : 'ws://localhost:1', protocols);
        openSockets.add(this);
        // A closed socket that is still referenced would keep its whole space in memory.
        this.addEventListener('close', () => openSockets.delete(this));
      }
    };
    window.__setRelayReachable = (value) => {
      isReachable = value;
      if (!value) for (const socket of openSockets) socket.close();
    };
  }`);
}

/** Cuts a page off from the relay, or lets it reconnect. The rest of the service stays reachable. */
export async function setRelayReachable(page: Page, isReachable: boolean): Promise<void> {
  await page.evaluate((value) => Reflect.get(window, '__setRelayReachable')(value), isReachable);
}
