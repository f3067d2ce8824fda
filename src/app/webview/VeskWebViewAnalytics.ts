import { eventTypes } from '#/core/constants/names';
import type { Analytics } from '#/core/types/Analytics';
import { getLogger } from '#/runtime/logging/getLogger';
import { type PageMessage, WebViewInjector } from './WebViewInjector';

interface Call {
  functionName: string;
  params: unknown[];
}

function post(functionName: string, ...params: unknown[]): void {
  const payload = JSON.stringify({ functionName, params });
  WebViewInjector.postEvent({ type: eventTypes.ANALYTICS_EVENT_TYPE, payload });
}

type Replay = (analytics: Analytics, params: unknown[]) => void;

/** A page's user is not the app's, so every call from a page is logged as an event. */
const REPLAYS = new Map<unknown, Replay>([
  [
    'logEvent',
    (analytics, [name, parameters, options]) =>
      analytics.logEvent(
        `web_${name}`,
        parameters,
        (options ?? undefined) as Record<string, number> | undefined,
      ),
  ],
  ['setCurrentScreen', (analytics, [screenName]) => analytics.logEvent('web_navigate', { screenName })],
  ['setUserId', (analytics, [id]) => analytics.logEvent('web_set_user_id', { id })],
  [
    'setUserProperty',
    (analytics, [name, value]) => analytics.logEvent('web_set_user_property', { name, value }),
  ],
]);

/** The analytics of a page in a web view. They are forwarded to the app. */
export class VeskWebViewAnalytics implements Analytics {
  logEvent(name: string, parameters?: unknown, options?: Record<string, number>): void {
    post('logEvent', name, parameters, options);
  }

  setCurrentScreen(name: string, screenClass?: string): void {
    post('setCurrentScreen', name, screenClass);
  }

  setUserId(id: string): void {
    post('setUserId', id);
  }

  setUserProperty(name: string, value: string): void {
    post('setUserProperty', name, value);
  }

  /** In the app: logs an analytics call that a page posted. */
  static logFromWebViewEvent({ payload }: PageMessage, analytics: Analytics): void {
    WebViewInjector.assertIsHostApp();
    const call: Partial<Call> | null = typeof payload === 'string' && payload ? JSON.parse(payload) : null;
    const replay = REPLAYS.get(call?.functionName);
    if (replay) {
      replay(analytics, call?.params ?? []);
      return;
    }
    getLogger().warn('[A]VeskWebViewAnalytics logFromWebViewEvent unknown_event_from_webview');
    analytics.logEvent('web_unknown_event_from_webview');
  }
}
